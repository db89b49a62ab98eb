import type { Needed } from '@app/providers/cover';
import type { SendOptions } from '@app/providers/records/delivery';
import type { Step } from '@app/providers/records/judge';
import type { Under } from '@app/providers/records/shared';
import type { Together } from '@app/providers/records/changes';
import type { Look } from '@app/providers/api-service/look';
import type { Listed } from '@app/providers/records/lost-replies';
import type { Owner } from '@app/providers/api-service/svm-in-use';
import type { Fix } from '@app/providers/device/position';
import type { PositionSample } from '@app/providers/position/location-fetch.records';
import type { Loaded } from '@app/providers/loaded';
import type { Finder, Sent } from '@app/providers/records/sent';
import type { UploadTexts } from '../photos/photo-upload';
import type { Choices, Field, Option, Values } from '@app/ui/fields/fields';
import type { RecordPhoto } from '@app/ui/photo-strip/photo-strip.component';
import type { LabelRow } from '@app/ui/label-rows/label-rows.component';

/** A photo that a form asks for. */
export interface PhotoSlot {
  caption: string;
  /** key of the photo in the record */
  photo: string;
  /** keys of the photo's location in the record */
  lat?: string;
  lng?: string;
  /** error text if the photo is missing; without this text, the photo is optional */
  required?: string;
  /** whether an empty text is sent for a removed photo */
  isToldGone?: true;
  /** whether to ask for the photo, depending on the user's input */
  when?: (record: Values) => boolean;
}

/** Several photos of the same thing, without names of their own. */
interface Album {
  label: string;
  /** key of the list of photos in the record */
  photos: string;
  limit: number;
  /** message if the user adds more than `limit` photos, and its duration in ms */
  full?: readonly [text: string, ms: number];
  /** error text if there is no photo; without this text, photos are optional */
  required?: string;
}

/** How to load a field's options from the server. */
export interface OptionList {
  field: string;
  /** the server route that returns the options; a function if it depends on another field */
  rte: string | ((record: Values) => string | undefined);
  /** key of the rows in the reply, if the reply isn't an array */
  in?: string;
  /** which key of a row contains the option's id, such as `svm_id` */
  id: string;
  /** which key contains the option's name, or a function that returns the name */
  name: string | ((row: Values) => string);
  /** the rows, if they are loaded already. Otherwise they are requested from `rte` */
  known?: readonly Values[];
  /** whether an option is chosen automatically if it is the only one */
  choosesOnly?: boolean;
  /** duration of the error message if loading fails. Default: only the open list of options shows the error */
  ms?: number;
}

/** What the request can contain besides the record. */
export interface Along {
  /** the town, secretariat and position that the record belongs to */
  owner: Owner;
  /** the user's location; empty if the record is sent without one */
  at: Partial<Fix>;
  /** the location with the names of its town and secretariat, if `here.named` is set */
  sample?: PositionSample;
}

/** The form's name and owner, and what it shows besides the fields. */
interface Begun {
  /** identifies the form and its draft, such as `report bin 7` */
  name: string;
  /** whom the record belongs to. Default: the secretariat in use */
  owner?: Owner;
  heading: string;
  subheading?: string;
  /** labels and values above the fields */
  about?: (record: Values) => LabelRow[];
  /** whether the rows of `about` have a colon instead of a dash */
  colon?: true;
  /** photos that the record already has */
  shown?: readonly RecordPhoto[];
  /** a later report on the record, for example that a dustbin was removed */
  since?: { rows: readonly LabelRow[]; photos: readonly RecordPhoto[] };
  /** a text above the fields */
  note?: string;
}

/** What the form asks for. All keys are those of the record. */
interface AskedValues {
  /** the values that the form starts with */
  record?: Values;
  /** what the server has stored, if the form starts with something else, such as today's date */
  stored?: Values;
  fields?: readonly Field[];
  /** labels and values below the field with the key `below` */
  among?: { below: string; rows: (record: Values) => readonly LabelRow[] };
  /** how to load options, or the options themselves */
  lists?: readonly OptionList[] | Loaded<Choices>;
  /** the record's current options, by field: the server may no longer list them */
  own?: Readonly<Record<string, Option>>;
  photos?: readonly PhotoSlot[] | Album;
  /** shows the photos above the field with this key. Default: below all fields */
  photosAbove?: string;
  /** whether the request contains the photos themselves, not their addresses */
  inline?: true;
  /** converts a photo to what the record stores. Default: its address */
  photoAs?: (photo: { url: string; image: string }) => unknown;
  /** whether a photo whose upload fails is sent inside the request */
  carriesPhoto?: true;
  /** texts for a form with a single photo */
  photoWords?: {
    /** shown above the photo. Default: its caption */
    heading?: string;
    /** text of the button that takes the photo */
    take: string;
    /** text of the button that replaces the photo */
    change: string;
    /** text of the button that sends the form, once there is a photo */
    send?: string;
    /** message once the photo is uploaded */
    stored?: string;
    /** messages if the upload fails */
    lost?: UploadTexts;
  };
  /** groups of keys that belong together, such as length and width: changes by two users are a conflict */
  together?: Together;
  /** whether fields and photos are emptied when they are hidden (see `when`) */
  forgets?: true;
  /** called with the record after each change */
  follow?: (record: Values) => unknown;
}

/** The locations that are sent with the record. */
interface Places {
  /** Sends the user's location with the record. */
  here?: {
    /** 'following' sends the location where the user saves the record, 'once' where they opened the form */
    as: 'following' | 'once';
    /** whether to add the names of the town and secretariat there */
    named?: true;
    /** message if no location is found; nothing is sent then. Default: the location is optional */
    required?: string;
  };
  /** pins that the user can move on a map. `lat` and `lng`: their keys in the record */
  places?: readonly { name: string; lat: string; lng: string }[];
}

/** How the record is sent, and what happens then. */
interface Sending {
  /** Text of the button that sends the form. A form without it is read-only. */
  button?: string;
  /** Returns why the record can't be sent yet; an empty text if the form already shows the reason. */
  missing?: (record: Values) => string | undefined;
  /** Returns the list that the request needs, such as the roads. The form waits until that list is loaded. */
  needs?: (record: Values) => Needed | undefined;
  /** Returns the reason if the server would refuse the record. */
  refused?: (record: Values) => Promise<string | undefined>;
  request: (record: Values, along: Along) => readonly [rte: string, body: object];
  /**
   * For a one-time action, such as closing a request. `to`: the values that it sets, such as "closed". The form's
   * `stored` contains their old values.
   */
  step?: Step & { to: Values };
  texts?: OutcomeTexts;
  /** Called once the record is saved, for example to send a log entry. */
  after?: (photos: Values) => unknown;
  /** Keys whose values are kept for the next record. If set, even to `[]`, the form stays open. */
  repeats?: readonly string[];
  /** For a daily report: returns the same form for another day. See `FormDay`. */
  on?: (day: string) => RecordForm;
}

/** The form's messages, such as after saving, and its hints for taking photos. */
interface OutcomeTexts extends Partial<
  Pick<
    SendOptions<unknown>,
    | 'doing'
    | 'done'
    | 'doneMs'
    | 'dismiss'
    | 'inServerWords'
    | 'failed'
    | 'saysWhy'
    | 'unexplained'
    | 'refused'
    | 'refusals'
    | 'alert'
    | 'ms'
  >
> {
  /** duration of the message about a missing value, in ms. Default: 4000 */
  missingMs?: number;
  /** hint below the name of a photo that the user hasn't taken yet */
  take?: string;
  /** text above the photo buttons while there is no photo */
  noPhoto?: string;
  /** message after a photo was taken */
  photo?: string;
  /** error text if a successful reply has no data. Without this text, that counts as saved */
  missing?: string;
  /** message if a field is missing or wrong */
  incomplete?: string;
}

/**
 * Describes a form as data: what it shows, what it asks for and how it is sent. `<app-record-form>` shows the form,
 * stores its draft and sends it.
 *
 * When the user taps `button`:
 * 1. The form checks that nothing is missing.
 * 2. If it changes a record, it re-reads that record, and merges in what colleagues have changed.
 * 3. It sends what `request` returns, and shows a message from `texts`.
 *
 * See also `OpenForm`, and docs/sending.md about saving.
 */
export interface RecordForm extends Begun, AskedValues, Places, Sending {}

/** The form for a record that was re-read before saving. */
export type Renewed = RecordForm & {
  /** why the record can't be changed any more; undefined if it can */
  whyNot: string | undefined;
};

/** How to find the record on the server, to re-read it or to check whether it has arrived. */
type Findable =
  /**
   * For a form that adds a record. `listed`: the list where the record will appear. `under`: the record that it belongs
   * to.
   */
  | { listed: (owner: Owner) => Listed; under: Under | 'nothing'; finder?: never; anew?: never }
  /** For a new record that appears in no list. `finder` checks whether it has arrived. */
  | { finder: () => Finder; under: Under | 'nothing'; listed?: never; anew?: never }
  /**
   * For a form that changes a record. `anew` re-reads the record and returns its form; null if the record was deleted,
   * undefined if no reply came. `sent`: an earlier attempt without a reply.
   */
  | {
      anew: (look: Look, sent?: Sent) => Promise<Renewed | null | undefined>;
      listed?: never;
      finder?: never;
      under?: never;
    };

/** A `RecordForm` that says whether it adds or changes a record. */
export type OpenForm = RecordForm & Findable;

/** Returns the photos that the form asks for by name. */
export const slotsOf = ({ photos }: Pick<RecordForm, 'photos'>) =>
  photos && !('limit' in photos) ? photos : [];
