import type { WritableSignal } from '@angular/core';
import type { RoadsOf } from '@app/pages/roads/roads.records';
import type { Ask } from '@app/providers/api-service/ask';
import type { Loaded } from '@app/providers/loaded';
import type { PhotoSlot } from '@app/town/record-form/record-form';
import type { Choices, Field, Values } from '@app/ui/fields/fields';
import type { Asset, Work } from './asset.records';

/**
 * What the server calls a value in each request, for example `{ add: 'hgt', change: 'e_hght_ct' }` for a height.
 * Requests that aren't listed don't contain the value.
 */
export type Names = Readonly<Partial<Record<Request, string>>>;
export type Request = 'add' | 'change' | 'repair';

/** One end of a long asset, such as a drain, or the only location of a small one, such as a street light. */
export interface End {
  name: string;
  /** heading of the enlarged photo */
  title: string;
  /** keys in the record: when the photo was uploaded, its address, and the coordinates */
  time: string;
  photo: string;
  lat: string;
  lng: string;
  /** names of the photo and its coordinates in requests */
  sent: { photo: Names; lat: Names; lng: Names };
}

/** The labels of figures, by the server's names for them. Example: `{ rd_ct: 'Total number of roads' }`. */
type Labels = Readonly<Record<string, string>>;

/** A field of an asset. `inForm`: its label in forms. Default: `label`. */
export type AssetField = Omit<Field, 'required'> & { required?: never; inForm?: string };

/**
 * Configuration of one kind of asset along the roads, such as medians or street lights: its texts, its fields, and the
 * server's names for them.
 *
 * All kinds have the same screens, and `forms.ts` creates the forms to add, change and repair an asset from this
 * object. `kinds.ts` lists all kinds; `medians.ts` is a short example.
 */
export interface AssetKind {
  title: string;
  /** name of a single asset, for texts such as "drain 1012 on Lake Road" */
  one: string;
  /** the server's word for this kind. It is also the last part of the screen's address */
  rte: string;
  infra_ctgry_id: number;
  /**
   * The card on the screen "Roads and Assets". `sum`: key of its total. `heading`: its title. `byTown`: title of the
   * list of towns that it opens. Default for both titles: `title`. The card's picture is `src/assets/img/<rte>.png`.
   */
  counted?: { sum: string; unit: 'km' | 'pieces'; heading?: string; byTown?: string };
  /** last part of the server's routes: for the list of `roads`, for new assets (`add`), for stored ones (`change`) */
  routes: { roads: string; add: string; change: string };
  /** labels of the figures: for a whole secretariat, and for a single road */
  figures: Labels;
  roadFigures: Labels;
  /** the word after a road's type, as in "CC Road". Default: "Road" */
  road?: string;
  /** label of the checkbox that hides roads without such assets */
  having: string;
  /** label before the number of assets in each work, such as "No.of Drains" */
  workCount: string;
  /** label for works that aren't finished yet. Default: "Inprogress" */
  going?: string;
  /** key of the figure that is 1 if the screen gets a tab for works. Default: it always gets one */
  worksIf?: string;
  /** key of the asset's id */
  id: string;
  /** what a list shows of each asset. The first value is the heading */
  card: readonly Field[];
  ends: readonly End[];
  /** the fields of the form to change an asset */
  fields: readonly AssetField[];
  /** what the asset's own screen shows. Default: `fields` */
  rows?: readonly Field[];
  /** values of the asset that the form to order its repair shows. Default: the first two of `fields` */
  repairRows?: readonly Field[];
  /** the fields of the form to add an asset. Default: `fields` */
  newFields?: readonly AssetField[];
  /** error texts for the fields and photos that a new asset must have. All others are optional */
  required?: Readonly<Record<string, string>>;
  /** values that a new asset starts with */
  begins?: Values;
  /** keys of values that stay in the form for the next new asset */
  keeps?: readonly string[];
  /** for each key of the record, what the server calls the value in requests */
  sent: Readonly<Record<string, Names>>;
  /** removes placeholders from the server's record, such as a made-up location if the real one isn't known */
  read?: (asset: Asset) => Asset;
  /** called before an asset is sent: adds what the server requires, such as a placeholder for an unknown location */
  completed?: (asset: Values) => Values;
  /** for each field with options: the key of the chosen option's name in the record, as in `{ wrkng: 'wrkng_nm' }` */
  named?: Readonly<Record<string, string>>;
  /**
   * How to load the options of one field: `key` is the field, `id` and `name` are keys in the server's rows. `silent`:
   * no message appears if loading fails. `isRenewed`: they are loaded again whenever the user opens the form to change
   * an asset.
   */
  list?: { key: string; rte: string; id: string; name: string; silent?: true; isRenewed?: true };
  /** whether the server lists capital works among the assets */
  hasCapitalWorks?: boolean;
  /** whether the screen of a work shows the names of the town and the secretariat */
  placesWorks?: boolean;
  /** whether every work has a button to add an asset. Default: only works with the name of a road (`rd_nm`) */
  addsToWorks?: boolean;
  /** whether works have photos from before and after the repair */
  hasWorkPhotos?: boolean;
  /** the photos that the form to order a repair asks for */
  repairPhotos: readonly PhotoSlot[];
  /** values that an order for repair contains unless the user enters others */
  repairBegins?: Values;
  work: CapitalWork;
  texts: { add: string; added: string; changed: string; deleted: string; repaired: string };
}

/** The form to plan a capital work, which is a larger work on a road. */
export interface CapitalWork {
  /** last part of the form's address, such as `addmedians` in `/medians/addmedians` */
  path: string;
  fields: readonly Field[];
  photos: readonly PhotoSlot[];
  /** values that are sent although the form has no fields for them */
  begins?: Values;
  /** whether the form shows how many houses are connected to the chosen road */
  houses?: true;
  /** checkboxes that the server expects twice, the second time under another name: `{ lngslpid: 'lng_slp_in' }` */
  flags?: Readonly<Record<string, string>>;
}

/** What the screens for one kind of asset share. `ulb` and `svm` are the town and the secretariat with the assets. */
export interface AssetScope extends RoadsOf {
  /** configuration of the kind of asset */
  its: AssetKind;
  works: Loaded<Work[]>;
  ask: Ask;
  /** options of the fields, loaded from the server */
  lists: Loaded<Choices>;
  /** values from the last new asset that are already filled in for the next one: see `AssetKind.keeps` */
  left: WritableSignal<Values>;
  /** the tab that the user last opened in a work. The next work opens with the same tab */
  part: WritableSignal<WorkPart>;
  /** Reloads the roads, figures and works. Call it after an asset or a work has changed. */
  renew: () => unknown;
}

export type WorkPart = 'details' | 'timeline';

/** Returns the values by which the server selects assets: the secretariat and the kind of asset. */
export const ownerOf = ({ its: config, svm }: Pick<AssetScope, 'its' | 'svm'>) => ({
  svm_id: svm?.svm_id,
  infra_ctgry_id: config.infra_ctgry_id,
});
