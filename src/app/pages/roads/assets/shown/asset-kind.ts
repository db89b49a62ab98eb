import type { WritableSignal } from '@angular/core';
import type { RoadsOf } from '@app/pages/roads/roads.records';
import type { Api } from '@app/providers/api-service/api';
import type { Loadable } from '@app/providers/loadable';
import type { PhotoSlot } from '@app/town/record-form/record-form';
import type { Choices, Field, Values } from '@app/ui/fields/fields';
import type { Asset, Work } from './asset.records';

/** What the server calls a value in each request, for example `{ add: 'hgt', change: 'e_hght_ct' }`. */
export type Names = Readonly<Partial<Record<Request, string>>>;
export type Request = 'add' | 'change' | 'repair';

/** One end of a long asset, such as a drain, or the location of a small one. */
export interface End {
  name: string;
  /** heading of the enlarged photo */
  title: string;
  /** the record's key for the time of the upload */
  time: string;
  /** the record's key for the photo's address */
  photo: string;
  /** the record's key for the latitude */
  lat: string;
  /** the record's key for the longitude */
  lng: string;
  /** names of the photo and its coordinates in requests */
  sent: { photo: Names; lat: Names; lng: Names };
}

/** Labels of figures by key, such as `{ rd_ct: 'Total number of roads' }`. */
type Labels = Readonly<Record<string, string>>;

/** A field of an asset. `inForm`: its label in forms, if it differs from `label`. */
export type AssetField = Omit<Field, 'required'> & { required?: never; inForm?: string };

/**
 * Configuration of one kind of asset along the roads, such as medians or street lights. `forms.ts` builds the forms
 * from it. `medians.ts` is a short example.
 */
export interface AssetKind {
  title: string;
  /** name of a single asset, such as "drain" */
  one: string;
  /** the server's word for this kind, also the end of the screen's address */
  rte: string;
  infra_ctgry_id: number;
  /** the card with this kind's total on the screen "Roads and Assets" */
  counted?: { sum: string; unit: 'km' | 'pieces'; heading?: string; byTown?: string };
  /** last part of the routes: to list the roads, to add an asset, and to change, delete or repair one */
  routes: { roads: string; add: string; change: string };
  /** labels of a secretariat's figures */
  figures: Labels;
  roadFigures: Labels;
  /** word after a road's type, as in "CC Road" */
  road?: string;
  /** label of the checkbox that hides roads without such assets */
  having: string;
  /** label for the number of assets, such as "No.of Drains" */
  workCount: string;
  /** label of unfinished works. Default: "Inprogress" */
  going?: string;
  /** works are only shown if the figure with this key is 1, or if the figures can't be loaded */
  worksIf?: string;
  id: string;
  /** what a list shows of each asset, the heading first */
  card: readonly Field[];
  ends: readonly End[];
  /** fields of the form to change an asset */
  fields: readonly AssetField[];
  /** what the asset's screen shows. Default: `fields` */
  rows?: readonly Field[];
  /** what the form to order a repair shows. Default: the first two `fields` */
  repairRows?: readonly Field[];
  /** fields of the form to add an asset. Default: `fields` */
  newFields?: readonly AssetField[];
  /** error texts for the values that a new asset must have */
  required?: Readonly<Record<string, string>>;
  /** values that a new asset starts with */
  begins?: Values;
  /** keys of values that stay in the form for the next new asset */
  keeps?: readonly string[];
  /** what the server calls each value in requests */
  sent: Readonly<Record<string, Names>>;
  /** removes placeholders from the server's record, such as a made-up location */
  read?: (asset: Asset) => Asset;
  /** adds what the server requires, such as a placeholder for an unknown location */
  completed?: (asset: Values) => Values;
  /** key of a chosen option's name, for example `{ wrkng: 'wrkng_nm' }` */
  named?: Readonly<Record<string, string>>;
  /** how to load the options of one field from the server */
  list?: { key: string; rte: string; id: string; name: string; silent?: true; isRenewed?: true };
  hasCapitalWorks?: boolean;
  /** whether the screen of a work, such as a repair, names the town */
  placesWorks?: boolean;
  /** whether each work has a button to add an asset to its road. Default: only if the road's name is known */
  addsToWorks?: boolean;
  hasWorkPhotos?: boolean;
  repairPhotos: readonly PhotoSlot[];
  repairBegins?: Values;
  work: CapitalWork;
  texts: { add: string; added: string; changed: string; deleted: string; repaired: string };
}

/** The form to plan a capital work, a larger work on a road. */
export interface CapitalWork {
  /** last part of the form's address, such as `addmedians` */
  path: string;
  fields: readonly Field[];
  photos: readonly PhotoSlot[];
  /** values that are sent, but have no field */
  begins?: Values;
  /** whether to show the number of houses connected to the road */
  houses?: true;
  /** checkboxes that the server expects under a second name, too */
  flags?: Readonly<Record<string, string>>;
}

/** What the screens for one kind of asset share. */
export interface AssetScope extends RoadsOf {
  its: AssetKind;
  works: Loadable<Work[]>;
  api: Api;
  /** options of the fields, loaded from the server */
  lists: Loadable<Choices>;
  /** initial values for the next new asset or comment */
  left: WritableSignal<Values>;
  /** The tab that the user has opened last for a work, such as a repair. */
  part: WritableSignal<WorkPart>;
  /** Reloads the roads, figures and works. Call it after each change. */
  renew: () => unknown;
}

export type WorkPart = 'details' | 'timeline';

/** Returns what requests need to find a secretariat's assets. */
export const ownerOf = ({ its: config, svm }: Pick<AssetScope, 'its' | 'svm'>) => ({
  svm_id: svm?.svm_id,
  infra_ctgry_id: config.infra_ctgry_id,
});
