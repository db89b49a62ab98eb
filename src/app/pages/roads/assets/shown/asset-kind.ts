import type { WritableSignal } from '@angular/core';
import type { RoadsOf } from '@app/pages/roads/roads.records';
import type { Ask } from '@app/providers/api-service/ask';
import type { Loaded } from '@app/providers/loaded';
import type { PhotoSlot } from '@app/town/record-form/record-form';
import type { Choices, Field, Values } from '@app/ui/fields/fields';
import type { Asset, Work } from './asset.records';

/**
 * What the server calls a value in each request: to add an asset, to change one, to ask for its repair.
 * Without a name it doesn't go along.
 */
export type Names = Readonly<Partial<Record<Request, string>>>;
export type Request = 'add' | 'change' | 'repair';

/** One end of an asset, or its only place: where its record keeps the place and the photo of it. */
export interface End {
  name: string;
  /** the heading of its photo while that is large, and where the record keeps when it was taken */
  title: string;
  time: string;
  photo: string;
  lat: string;
  lng: string;
  sent: { photo: Names; lat: Names; lng: Names };
}

/** What stands below each figure, by its key in a record. */
type Labels = Readonly<Record<string, string>>;

/**
 * What an asset can't do without stands in one place, its photos included: `required`. `inForm`: the label where it is
 * entered, if that isn't the same.
 */
export type AssetField = Omit<Field, 'required'> & { required?: never; inForm?: string };

/** One kind of asset along the roads: what is known of it, and how the server calls that. */
export interface AssetKind {
  title: string;
  /** what a single one is called */
  one: string;
  /** its address, and the server's word for it */
  rte: string;
  infra_ctgry_id: number;
  /**
   * Its card on the programme's first screen: the key of its sum there, what that counts, and the heading. `byTown`:
   * what its figures by town are called. Both are the title if not told. The picture is `src/assets/img/<rte>.png`.
   */
  counted?: { sum: string; unit: 'km' | 'pieces'; heading?: string; byTown?: string };
  /** what the server's routes end in: for its roads, to add an asset, for all that is done with one */
  routes: { roads: string; add: string; change: string };
  /** the whole secretariat's figures, and those of a road */
  figures: Labels;
  roadFigures: Labels;
  /** what follows the type of an open road, if not "Road" */
  road?: string;
  /** the box that leaves out roads without any */
  having: string;
  /** what stands on a work before the number of its assets */
  workCount: string;
  /** what works are called that aren't done, if not "Inprogress" */
  going?: string;
  /** the figure that is set where works are shown; without it they always are */
  worksIf?: string;
  /** the key of an asset's id */
  id: string;
  /** an asset in a list, its heading first */
  card: readonly Field[];
  ends: readonly End[];
  fields: readonly AssetField[];
  /** what is told of one, if that is more than what can be changed */
  rows?: readonly Field[];
  /** and in a request for its repair, if not the first two fields */
  repairRows?: readonly Field[];
  /** those of a new one, where they aren't the same */
  newFields?: readonly AssetField[];
  /** what a new one must have, photos included, and what is said while that is missing */
  required?: Readonly<Record<string, string>>;
  /** what is known of a new one before anything is entered */
  begins?: Values;
  /** what the next one begins with as the last one had it */
  keeps?: readonly string[];
  /** the values that go along, by their keys in the record */
  sent: Readonly<Record<string, Names>>;
  /** takes out what only stands for something unknown */
  read?: (asset: Asset) => Asset;
  /** puts in what the server can't do without */
  completed?: (asset: Values) => Values;
  /** where the record itself names what was chosen, by the field */
  named?: Readonly<Record<string, string>>;
  /**
   * Options of a field that the server lists: whether nothing is said when it refuses them, and whether they are asked
   * for once more for each change.
   */
  list?: { key: string; rte: string; id: string; name: string; silent?: true; isRenewed?: true };
  /** whether capital works stand among the assets */
  hasCapitalWorks?: boolean;
  /** whether a work names its town and secretariat */
  placesWorks?: boolean;
  /** whether one can also be added from a work on its road */
  addsToWorks?: boolean;
  /** whether a repair is followed with photos before and after */
  hasWorkPhotos?: boolean;
  repairPhotos: readonly PhotoSlot[];
  /** what a request for a repair says while nothing is entered */
  repairBegins?: Values;
  work: CapitalWork;
  texts: { add: string; added: string; changed: string; deleted: string; repaired: string };
}

/** What a larger work is planned by. */
export interface CapitalWork {
  /** its address below that of the roads */
  path: string;
  fields: readonly Field[];
  photos: readonly PhotoSlot[];
  /** what goes along without being asked for */
  begins?: Values;
  /** whether it is told how many houses are connected to the road */
  houses?: true;
  /** boxes that are sent a second time, beside the work, under another name */
  flags?: Readonly<Record<string, string>>;
}

/** What the screens of one kind of asset share, beside whose assets they show. */
export interface AssetScope extends RoadsOf {
  its: AssetKind;
  works: Loaded<Work[]>;
  ask: Ask;
  /** the options of the fields */
  lists: Loaded<Choices>;
  /** what the last new asset or comment has left for the next */
  left: WritableSignal<Values>;
  /** the part of a work that was looked at last */
  part: WritableSignal<WorkPart>;
  /** Loads anew what has changed with an asset or a work. */
  renew: () => unknown;
}

export type WorkPart = 'details' | 'timeline';

/** What the server chooses the assets by. */
export const ownerOf = ({ its, svm }: Pick<AssetScope, 'its' | 'svm'>) => ({
  svm_id: svm?.svm_id,
  infra_ctgry_id: its.infra_ctgry_id,
});
