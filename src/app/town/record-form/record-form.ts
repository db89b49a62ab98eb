import type { RequiredList } from '@app/providers/loading-overlay';
import type { SendOptions } from '@app/providers/records/delivery';
import type { OneTimeAction } from '@app/providers/records/decide';
import type { ParentRecord } from '@app/providers/records/shared-record';
import type { ValueGroups } from '@app/providers/records/changes';
import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import type { RecordList } from '@app/providers/records/arrival-checks';
import type { RecordOwner } from '@app/providers/api-service/current-secretariat';
import type { Fix } from '@app/providers/device/position';
import type { NamedLocation } from '@app/providers/position/location-fetch.records';
import type { Loadable } from '@app/providers/loadable';
import type { ArrivalCheck, SentRequest } from '@app/providers/records/sent-request';
import type { UploadTexts } from '../photos/photo-upload';
import type { OptionsByKey, Field, Option, Values } from '@app/ui/fields/fields';
import type { RecordPhoto } from '@app/ui/photo-strip/photo-strip.component';
import type { LabelRow } from '@app/ui/label-rows/label-rows.component';

/** A photo that a form asks for. */
export interface PhotoSlot {
  caption: string;
  /** key of the photo in the record */
  photo: string;
  lat?: string;
  lng?: string;
  /** error text if the photo is missing. Default: the photo is optional */
  required?: string;
  /** whether the server gets an empty text if the user has removed the photo */
  sendsRemoval?: true;
  isVisible?: (record: Values) => boolean;
}

/** Several photos of the same thing, without names of their own. */
interface Album {
  label: string;
  /** key of the list of photos in the record */
  key: string;
  limit: number;
  /** message if the user adds more than `limit` photos */
  tooManyMessage?: readonly [text: string, ms: number];
  /** error text if there is no photo. Default: photos are optional */
  required?: string;
}

/** How to load a field's options from the server. */
export interface OptionList {
  field: string;
  /** the server route; a function if the options depend on another field, such as the town */
  rte: string | ((record: Values) => string | undefined);
  /** key of the options in the reply, if the reply isn't an array */
  optionsKey?: string;
  /** key of an option's id, such as `svm_id` */
  id: string;
  /** key of an option's name, such as `svm_nm` */
  name: string | ((row: Values) => string);
  /** the options, if they are loaded already */
  options?: readonly Values[];
  /** whether a single option is chosen automatically */
  selectsSingleOption?: boolean;
  /** duration of the toast if loading fails. Default: no toast */
  ms?: number;
}

/** What the request can contain besides the record. */
export interface RequestContext {
  /** the town, secretariat and position that the record belongs to */
  owner: RecordOwner;
  /** the user's location; empty if the record is sent without one */
  location: Partial<Fix>;
  /** the user's location with its town and secretariat, if the form sets `userLocation.needsArea` */
  namedLocation?: NamedLocation;
}

interface FormHeader {
  /** identifies the form and its draft, such as `report bin 7` */
  name: string;
  /** whom the record belongs to. Default: the secretariat in use */
  owner?: RecordOwner;
  heading: string;
  subheading?: string;
  /** labels and values above the fields */
  about?: (record: Values) => LabelRow[];
  /** whether `about` has colons after its labels. Default: dashes */
  hasColons?: true;
  /** photos that the record already has */
  existingPhotos?: readonly RecordPhoto[];
  /** a later report on the record, for example that a dustbin was removed */
  latestReport?: { rows: readonly LabelRow[]; photos: readonly RecordPhoto[] };
  note?: string;
}

interface FormContents {
  /** the values that the form starts with */
  record?: Values;
  /** if `record` suggests new values, such as today's date: the server's values for the same keys */
  storedValues?: Values;
  fields?: readonly Field[];
  /** labels and values to show after the field with the key `belowFieldKey` */
  rowsBetweenFields?: { belowFieldKey: string; rows: (record: Values) => readonly LabelRow[] };
  /** options of the fields, or how to load them */
  optionLists?: readonly OptionList[] | Loadable<OptionsByKey>;
  /** the options that the record has now, in case the server's lists lack them */
  currentOptions?: Readonly<Record<string, Option>>;
  photos?: readonly PhotoSlot[] | Album;
  /** shows the photos above the field with this key. Default: below all fields */
  photosAboveFieldKey?: string;
  /** whether the request contains the photos themselves, not their addresses */
  sendsPhotosInline?: true;
  /** converts a photo to what the record stores. Default: its address */
  convertPhoto?: (photo: { url: string; image: string }) => unknown;
  /** whether a photo is sent inside the request if the upload fails */
  attachesFailedPhoto?: true;
  /** texts for a form with a single photo */
  photoTexts?: {
    /** text above the photo. Default: the photo's caption */
    heading?: string;
    take: string;
    change: string;
    /** text of the button that sends the form, once there is a photo */
    send?: string;
    /** message once the photo is uploaded */
    uploadedMessage?: string;
    /** messages if the upload fails */
    uploadFailedTexts?: UploadTexts;
  };
  /** groups of keys that count as one value, such as length and width */
  valueGroups?: ValueGroups;
  /** whether fields and photos are emptied when they are hidden (see `isVisible`) */
  clearsHiddenValues?: true;
  /** called with the record after each change */
  onChange?: (record: Values) => unknown;
}

interface FormLocations {
  /** Sends the user's location with the record. */
  userLocation?: {
    /** 'following': the location where the user taps "Save"; 'once': where they opened the form */
    mode: 'following' | 'once';
    /** whether to find out which town and secretariat the location is in */
    needsArea?: true;
    /** message if no location is found. Default: the location is optional */
    required?: string;
  };
  /** pins that the user can move on a map. `lat` and `lng` are keys of the record */
  movablePins?: readonly { name: string; lat: string; lng: string }[];
}

interface SubmitOptions {
  /** Text of the button that sends the form. Without a button, the form is read-only. */
  submitLabel?: string;
  /** Returns why the record can't be sent yet; an empty text if the form already shows the reason. */
  findIncompleteReason?: (record: Values) => string | undefined;
  /** Returns a list that has to be loaded before the form is sent, such as the roads. */
  requiredList?: (record: Values) => RequiredList | undefined;
  /** Returns the reason if the server would refuse the record. */
  findRefusalReason?: (record: Values) => Promise<string | undefined>;
  request: (record: Values, context: RequestContext) => readonly [rte: string, body: object];
  /** For a one-time action, such as closing a request. Put the old values into `storedValues`. */
  action?: OneTimeAction & { newValues: Values };
  texts?: MessageTexts;
  /** Called once the record is saved, for example to send a log entry. */
  afterSave?: (photos: Values) => unknown;
  /** If set, the form stays open for another record, and keeps the values with these keys. */
  keysKeptForNextRecord?: readonly string[];
  /** For a daily report: returns the same form for another day. See `FormDay`. */
  formForDay?: (day: string) => RecordForm;
}

interface MessageTexts extends Partial<
  Pick<
    SendOptions<unknown>,
    | 'overlayText'
    | 'done'
    | 'doneMs'
    | 'hasDismissButton'
    | 'showsServerMessage'
    | 'failed'
    | 'showsReason'
    | 'failedWithoutReason'
    | 'refusalText'
    | 'textsByStatus'
    | 'alertHeading'
    | 'messageMs'
  >
> {
  /** duration of the message about a missing value, in ms. Default: 4000 */
  missingMessageMs?: number;
  /** hint below the name of a photo that the user hasn't taken yet */
  photoHint?: string;
  /** text above the photo buttons while there is no photo */
  noPhoto?: string;
  /** message after a photo was taken */
  photoTaken?: string;
  /** error text if the server reports success but returns no data */
  missingDataText?: string;
  /** message if a field is missing or wrong */
  incomplete?: string;
}

/**
 * Describes a form as data: what it shows, what it asks for and how it is sent. `<app-record-form>` shows the form,
 * stores its draft and sends it.
 *
 * When the user taps the button:
 * 1. The form checks that nothing is missing.
 * 2. If it changes a record, it reads that record again, and merges in what colleagues have changed.
 * 3. It sends what `request` returns, and shows a message from `texts`.
 *
 * See also `SavableForm`, and docs/sending.md about saving.
 */
export interface RecordForm extends FormHeader, FormContents, FormLocations, SubmitOptions {}

/** The form, filled with the record as it is on the server now. */
export type RereadForm = RecordForm & {
  /** why the record can't be changed any more; undefined if it can */
  whyReadOnly: string | undefined;
};

/** How to find the record on the server, for example if a save got no reply. */
type RecordLookup =
  /**
   * For a new record, such as a report on a dustbin. `listWithNewRecord` returns the list of reports, `parent` is the
   * dustbin.
   */
  | {
      listWithNewRecord: (owner: RecordOwner) => RecordList;
      parent: ParentRecord | 'none';
      arrivalCheck?: never;
      reread?: never;
    }
  /** For a new record that no list will show. `arrivalCheck` checks whether it is saved. */
  | {
      arrivalCheck: () => ArrivalCheck;
      parent: ParentRecord | 'none';
      listWithNewRecord?: never;
      reread?: never;
    }
  /**
   * For a form that changes a record. `reread` reads the record again and returns the form for it; null if the record
   * was deleted, undefined if no reply came.
   */
  | {
      reread: (reader: FreshReader, sent?: SentRequest) => Promise<RereadForm | null | undefined>;
      listWithNewRecord?: never;
      arrivalCheck?: never;
      parent?: never;
    };

/** A `RecordForm` that says whether it adds or changes a record. */
export type SavableForm = RecordForm & RecordLookup;

export const photoSlotsOf = ({ photos }: Pick<RecordForm, 'photos'>) =>
  photos && !('limit' in photos) ? photos : [];
