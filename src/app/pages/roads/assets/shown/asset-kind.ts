import type { WritableSignal } from '@angular/core';
import type { RoadArea } from '@app/pages/roads/roads.records';
import type { Api } from '@app/providers/api-service/api';
import type { Loadable } from '@app/providers/loadable';
import type { PhotoSlot } from '@app/town/record-form/record-form';
import type { OptionsByKey, Field, Values } from '@app/ui/fields/fields';
import type { Asset, Work } from './asset.records';

/** What the server calls a value in each request, for example `{ add: 'hgt', change: 'e_hght_ct' }`. */
export type RequestKeys = Readonly<Partial<Record<AssetAction, string>>>;
export type AssetAction = 'add' | 'change' | 'repair';

/** One end of a long asset, such as a drain, or the location of a small one. */
export interface AssetLocation {
  name: string;
  /** heading of the enlarged photo */
  photoHeading: string;
  uploadTimeKey: string;
  /** the record's key for the photo's address */
  photo: string;
  /** the record's key for the latitude */
  lat: string;
  /** the record's key for the longitude */
  lng: string;
  /** names of the photo and its coordinates in requests */
  requestKeys: { photo: RequestKeys; lat: RequestKeys; lng: RequestKeys };
}

/** Labels of figures by key, such as `{ rd_ct: 'Total number of roads' }`. */
type FigureLabels = Readonly<Record<string, string>>;

/** A field of an asset. `formLabel`: its label in forms, if it differs from `label`. */
export type AssetField = Omit<Field, 'required'> & { required?: never; formLabel?: string };

/**
 * Configuration of one kind of asset along the roads, such as medians or street lights. `forms.ts` builds the forms
 * from it. `medians.ts` is a short example.
 */
export interface AssetKind {
  title: string;
  /** name of a single asset, such as "drain" */
  singularName: string;
  /** the server's word for this kind, also the end of the screen's address */
  rte: string;
  infra_ctgry_id: number;
  /** the card with this kind's total on the screen "Roads and Assets" */
  totalCard?: { totalKey: string; unit: 'km' | 'pieces'; heading?: string; nameInTownFigures?: string };
  /** last part of the routes: to list the roads, to add an asset, and to change, delete or repair one */
  routes: { roads: string; add: string; change: string };
  /** labels of a secretariat's figures */
  figureLabels: FigureLabels;
  roadFigureLabels: FigureLabels;
  /** word after a road's type, as in "CC Road" */
  roadTypeSuffix?: string;
  /** label of the checkbox that hides roads without such assets */
  filterLabel: string;
  /** label for the number of assets, such as "No.of Drains" */
  assetCountLabel: string;
  /** label of unfinished works. Default: "Inprogress" */
  unfinishedLabel?: string;
  /** works are only shown if the figure with this key is 1, or if the figures can't be loaded */
  worksVisibilityKey?: string;
  idKey: string;
  /** what a list shows of each asset, the heading first */
  listFields: readonly Field[];
  locations: readonly AssetLocation[];
  /** fields of the form to change an asset */
  fields: readonly AssetField[];
  /** what the asset's screen shows. Default: `fields` */
  detailFields?: readonly Field[];
  /** what the form to order a repair shows. Default: the first two `fields` */
  repairDetailFields?: readonly Field[];
  /** fields of the form to add an asset. Default: `fields` */
  newAssetFields?: readonly AssetField[];
  /** error texts for the values that a new asset must have */
  requiredTexts?: Readonly<Record<string, string>>;
  /** values that a new asset starts with */
  defaultValues?: Values;
  /** keys of values that stay in the form for the next new asset */
  keysKeptForNextAsset?: readonly string[];
  /** what the server calls each value in requests */
  requestKeys: Readonly<Record<string, RequestKeys>>;
  /** removes placeholders from the server's record, such as a made-up location */
  removeServerPlaceholders?: (asset: Asset) => Asset;
  /** adds what the server requires, such as a placeholder for an unknown location */
  addServerPlaceholders?: (asset: Values) => Values;
  /** key of a chosen option's name, for example `{ wrkng: 'wrkng_nm' }` */
  optionNameKeys?: Readonly<Record<string, string>>;
  /** how to load the options of one field from the server */
  optionList?: {
    fieldKey: string;
    rte: string;
    idKey: string;
    nameKey: string;
    failsSilently?: true;
    reloadsOnEdit?: true;
  };
  hasCapitalWorks?: boolean;
  /** whether the screen of a work, such as a repair, names the town */
  showsAreaInWorks?: boolean;
  /** whether each work has a button to add an asset to its road. Default: only if the road's name is known */
  allowsAddingInWorks?: boolean;
  hasWorkPhotos?: boolean;
  repairPhotos: readonly PhotoSlot[];
  repairDefaults?: Values;
  capitalWorkForm: CapitalWorkForm;
  texts: {
    addLabel: string;
    addedMessage: string;
    changedMessage: string;
    deletedMessage: string;
    repairOrderedMessage: string;
  };
}

/** The form to plan a capital work, a larger work on a road. */
export interface CapitalWorkForm {
  /** last part of the form's address, such as `addmedians` */
  path: string;
  fields: readonly Field[];
  photos: readonly PhotoSlot[];
  /** values that are sent, but have no field */
  extraValues?: Values;
  /** whether to show the number of houses connected to the road */
  showsHouseCount?: true;
  /** checkboxes that the server expects under a second name, too */
  checkboxAliases?: Readonly<Record<string, string>>;
}

/** What the screens for one kind of asset share. */
export interface AssetContext extends RoadArea {
  assetKind: AssetKind;
  works: Loadable<Work[]>;
  api: Api;
  /** options of the fields, loaded from the server */
  optionLists: Loadable<OptionsByKey>;
  /** initial values for the next new asset or comment */
  valuesForNextForm: WritableSignal<Values>;
  /** The tab that the user has opened last for a work, such as a repair. */
  lastWorkTab: WritableSignal<WorkTab>;
  /** Reloads the roads, figures and works. Call it after each change. */
  reload: () => unknown;
}

export type WorkTab = 'details' | 'timeline';

/** Returns what requests need to find a secretariat's assets. */
export const createAssetQuery = ({ assetKind, svm }: Pick<AssetContext, 'assetKind' | 'svm'>) => ({
  svm_id: svm?.svm_id,
  infra_ctgry_id: assetKind.infra_ctgry_id,
});
