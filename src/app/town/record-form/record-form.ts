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
  /** keys of the photo's location in the record, if it stores one */
  lat?: string;
  lng?: string;
  /** error text if the photo is missing. Without this text, the photo is optional */
  required?: string;
  /** whether an empty text is sent for a photo that the user has removed */
  isToldGone?: true;
  /** whether to ask for the photo, depending on what the user has entered. Default: always */
  when?: (record: Values) => boolean;
}

/** For a form that asks for several photos of the same thing, which have no names of their own. */
interface Album {
  label: string;
  /** key of the list of photos in the record */
  photos: string;
  limit: number;
  /** message if the user adds more photos than `limit`, and how long it stays */
  full?: readonly [text: string, ms: number];
  /** error text if there is no photo. Without this text, photos are optional */
  required?: string;
}

/** How to load the options of a field from the server. */
export interface OptionList {
  field: string;
  /**
   * The server route that returns the options. Use a function if the options depend on another field. It returns
   * undefined while that field is empty.
   */
  rte: string | ((record: Values) => string | undefined);
  /** key of the rows in the reply, if the reply isn't an array */
  in?: string;
  /** key of an option's id in its row */
  id: string;
  /** key of an option's name in its row, or a function that returns the name */
  name: string | ((row: Values) => string);
  /** the rows with the options, if the previous screen has loaded them: then the server isn't asked again */
  known?: readonly Values[];
  /** whether an option is chosen automatically if it is the only one */
  choosesOnly?: boolean;
  /** how long an error message stays if loading fails. Without it, only the open list of options shows the error */
  ms?: number;
}

/** What the request can contain besides the record. */
export interface Along {
  /** the town, the secretariat and the position that the record belongs to */
  owner: Owner;
  /** the user's location; empty if the record is sent without one */
  at: Partial<Fix>;
  /** the user's location with the names of town and secretariat, if `here.named` is set */
  sample?: PositionSample;
}

/** The form's name and owner, and what it shows besides the fields. */
interface Begun {
  /** identifies the form and its record, such as `report bin 7`. The draft is stored under this name */
  name: string;
  /** whom the record belongs to. Default: the secretariat in use */
  owner?: Owner;
  heading: string;
  subheading?: string;
  /** labels and values that are already known, shown above the fields */
  about?: (record: Values) => LabelRow[];
  /** whether the rows of `about` have a colon after the label. Default: a dash before the value */
  colon?: true;
  /** photos that the record already has */
  shown?: readonly RecordPhoto[];
  /** a later report on the record, for example that a dustbin was removed. Shown below the photos in `shown` */
  since?: { rows: readonly LabelRow[]; photos: readonly RecordPhoto[] };
  /** a text above the fields */
  note?: string;
}

/** What the form asks for. All keys are those of the record. */
interface AskedValues {
  /** the values that the form starts with */
  record?: Values;
  /** what the server has stored for fields that start with another value in the form, such as today's date */
  stored?: Values;
  fields?: readonly Field[];
  /** labels and values to show between the fields, below the field with the key `below` */
  among?: { below: string; rows: (record: Values) => readonly LabelRow[] };
  /** how to load options from the server, or the options themselves if the screen loads them */
  lists?: readonly OptionList[] | Loaded<Choices>;
  /** by field, the option that the record has now. It can be chosen even if the server no longer lists it */
  own?: Readonly<Record<string, Option>>;
  photos?: readonly PhotoSlot[] | Album;
  /** shows the photos above the field with this key. Default: below all fields */
  photosAbove?: string;
  /** whether the request contains the photos themselves. Default: it has their addresses on the server */
  inline?: true;
  /** converts a photo to what the record stores. Default: the photo's address on the server */
  photoAs?: (photo: { url: string; image: string }) => unknown;
  /**
   * whether the form can be sent even if the upload of its photo fails, because the request contains the photo itself
   */
  carriesPhoto?: true;
  /** texts for a form with a single photo */
  photoWords?: {
    /** shown above the photo. Default: its caption */
    heading?: string;
    /** text of the button that takes the photo */
    take: string;
    /** text of the button that replaces the photo. Shown once there is one */
    change: string;
    /** text of the button that saves the form, once there is a photo. Default: `button` */
    send?: string;
    /** message once the photo is uploaded */
    stored?: string;
    /** messages if the upload fails */
    lost?: UploadTexts;
  };
  /**
   * groups of keys whose values make sense only together, such as length and width: if the user has changed one and a
   * colleague the other, that is a conflict. A photo and its location are grouped automatically
   */
  together?: Together;
  /** whether fields and photos are emptied when another answer hides them (see `when`) */
  forgets?: true;
  /** Called with the record whenever one of its values changes. */
  follow?: (record: Values) => unknown;
}

/** The locations that are sent with the record: the user's own, and those that they can move on a map. */
interface Places {
  /** Sends the user's location with the record. */
  here?: {
    /** which location is sent. 'following': where the user saves the record. 'once': where they opened the form */
    as: 'following' | 'once';
    /** whether to look up the names of the town and secretariat at the user's location, for the request */
    named?: true;
    /** message if no location is found: nothing is sent then. Default: the user can send the record without it */
    required?: string;
  };
  /** locations that the user can move on a map: `lat` and `lng` are their keys in the record */
  places?: readonly { name: string; lat: string; lng: string }[];
}

/** How the record is sent, and what happens then. */
interface Sending {
  /** Text of the button that sends the form. A form without it only shows the record. */
  button?: string;
  /**
   * Returns a message if the record can't be sent yet, for example because only three of four photos are taken. Not
   * needed for `required` fields and photos. An empty text means that the form already shows the reason elsewhere.
   */
  missing?: (record: Values) => string | undefined;
  /**
   * For a request that needs more of a chosen row than its id, such as a road's name. If the list with that row isn't
   * loaded yet, the form waits for it before sending.
   */
  needs?: (record: Values) => Needed | undefined;
  /** Called right before sending. Returns the reason if the server would refuse the record. */
  refused?: (record: Values) => Promise<string | undefined>;
  request: (record: Values, along: Along) => readonly [rte: string, body: object];
  /**
   * For a one-time action, such as closing a request. `to` has the state after it, such as "closed", and the form's
   * `stored` the state before it, such as "open". The app compares both with the record, to find out whether the action
   * is done.
   */
  step?: Step & { to: Values };
  texts?: OutcomeTexts;
  /** Called once the record is saved, to send something else, such as a log entry. `photos`: the record's photos. */
  after?: (photos: Values) => unknown;
  /** Keys whose values are kept for the next record. If set, even to `[]`, the form stays open after saving. */
  repeats?: readonly string[];
  /**
   * For a form that belongs to a day, such as a daily report: returns the same form for another day. At midnight,
   * `FormDay` uses it to move an empty form on to the new day.
   */
  on?: (day: string) => RecordForm;
}

/** Messages about the outcome of saving, and texts at the photos. */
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
  /** text below the name of each photo that isn't taken yet */
  take?: string;
  /** text above the photo buttons while there is no photo */
  noPhoto?: string;
  /** message after a photo was taken */
  photo?: string;
  /** error text if the server replies with success but without data. Without this text, that counts as saved */
  missing?: string;
  /** message if a field is missing or wrong. The field itself shows an error, too */
  incomplete?: string;
}

/**
 * Describes a form for a record as data: what it shows, what it asks for and how it is sent. `<app-record-form>` shows
 * such a form, stores its draft and sends it.
 *
 * When the user taps `button`:
 * 1. The form checks that no `required` field or photo is missing, and that `missing()` returns no message.
 * 2. If it changes a record, it reads that record again, and merges in what colleagues have changed.
 * 3. It sends the route and the body that `request` returns, and shows a message from `texts`.
 *
 * To be sent, it also has to say whether it adds or changes a record: see `OpenForm`. docs/sending.md explains how
 * saving works.
 */
export interface RecordForm extends Begun, AskedValues, Places, Sending {}

/** The form for a record that was read again, right before saving. */
export type Renewed = RecordForm & {
  /** why the record can't be changed any more, for example because it is closed; undefined if it can be changed */
  whyNot: string | undefined;
};

/**
 * How the app finds the form's record on the server, to re-read it before saving, or to check whether it has arrived.
 */
type Findable =
  /**
   * For a form that adds a record. `listed`: the server's list where the new record will appear. `under`: the existing
   * record that it belongs to.
   */
  | { listed: (owner: Owner) => Listed; under: Under | 'nothing'; finder?: never; anew?: never }
  /** For a form that adds a record that appears in no list. `finder` checks whether it has arrived. */
  | { finder: () => Finder; under: Under | 'nothing'; listed?: never; anew?: never }
  /**
   * For a form that changes a record. Before saving, `anew` re-reads the record and returns the form for it. The user's
   * changes are then merged into that form. Returns null if the record was deleted, undefined if no reply came. `sent`:
   * an earlier attempt without a reply, if there is one.
   */
  | {
      anew: (look: Look, sent?: Sent) => Promise<Renewed | null | undefined>;
      listed?: never;
      finder?: never;
      under?: never;
    };

/** A `RecordForm` that says whether it adds or changes a record: ready for `<app-record-form>`. */
export type OpenForm = RecordForm & Findable;

/** Returns the photos that the form asks for by name; none if it has an album instead. */
export const slotsOf = ({ photos }: Pick<RecordForm, 'photos'>) =>
  photos && !('limit' in photos) ? photos : [];
