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
  /** where the record keeps it */
  photo: string;
  /** and where it was taken, if that counts */
  lat?: string;
  lng?: string;
  /** said at its place while it is missing; without this text there may be none */
  required?: string;
  /** whether an empty text goes out for one that was taken and removed again */
  isToldGone?: true;
  /** whether the photo belongs to a record, if not to every one */
  when?: (record: Values) => boolean;
}

/** Several photos of one thing. */
interface Album {
  label: string;
  /** where the record keeps the list of them */
  photos: string;
  limit: number;
  /** said of one more, and how long it stays */
  full?: readonly [text: string, ms: number];
  /** said while there is none */
  required?: string;
}

/** The options of a field that the server lists, by the keys of their id and name, or what makes the name. */
export interface OptionList {
  field: string;
  /** Options that belong to what is chosen elsewhere have no route before that. */
  rte: string | ((record: Values) => string | undefined);
  /** where the reply has the rows, if it isn't made up of them */
  in?: string;
  id: string;
  name: string | ((row: Values) => string);
  /** its rows, if the screen before has them */
  known?: readonly Values[];
  /** whether one that has no other beside it is chosen by itself */
  choosesOnly?: boolean;
  /** for how long a message tells why they didn't come; without it only their open list does */
  ms?: number;
}

/** What goes along with a record. */
export interface Along {
  /** whose it is */
  owner: Owner;
  /** where the user stood, when the form asks for that */
  at: Partial<Fix>;
  /** the same as some records carry it */
  sample?: PositionSample;
}

/** What the form is called, and what is known before anything is entered. */
interface Begun {
  /** tells what is entered here from what is entered for others */
  name: string;
  /** the owner of the record, if that isn't the secretariat in use */
  owner?: Owner;
  heading: string;
  subheading?: string;
  /** what is known of the record, above the fields, and its photos below that */
  about?: (record: Values) => LabelRow[];
  /** whether a colon stands between label and value there */
  colon?: true;
  shown?: readonly RecordPhoto[];
  /** what became of the record, and its photos, below those */
  since?: { rows: readonly LabelRow[]; photos: readonly RecordPhoto[] };
  /** what holds for all fields, above them */
  note?: string;
}

/** What is asked for. All keys are the record's own. */
interface AskedValues {
  /** the record as it begins */
  record?: Values;
  /** what stands on record where the fields begin without it */
  stored?: Values;
  fields?: readonly Field[];
  /** what is known and belongs among the fields, below the one with this key */
  among?: { below: string; rows: (record: Values) => readonly LabelRow[] };
  /** the options of fields that the server lists, or what they are loaded with */
  lists?: readonly OptionList[] | Loaded<Choices>;
  /** what the record itself calls its choices, by their fields */
  own?: Readonly<Record<string, Option>>;
  photos?: readonly PhotoSlot[] | Album;
  /** the key of the field that they stand above, if they don't follow all fields */
  photosAbove?: string;
  /** whether the record carries its photos itself: none is uploaded */
  inline?: true;
  /** what the record carries of a photo, if not its address at the server */
  photoAs?: (photo: { url: string; image: string }) => unknown;
  /** whether the record carries its photo itself beside the upload: one that couldn't be uploaded goes along */
  carriesPhoto?: true;
  /**
   * For one photo with a button of its own: what stands above it, if not its name; what the button says before and
   * after it was taken; what the button says that sends the form with it, and what is said once it is uploaded or isn't.
   */
  photoWords?: {
    heading?: string;
    take: string;
    change: string;
    send?: string;
    stored?: string;
    lost?: UploadTexts;
  };
  /** the keys of values that make sense only together, beside those of a photo or a place */
  together?: Together;
  /** whether fields and photos that an answer has opened are empty again once another one has closed them */
  forgets?: true;
  /** Is told of the record as it changes. */
  follow?: (record: Values) => unknown;
}

/** Where the record lies. */
interface Places {
  /** Whether it tells where the user is: as they save it, or as they opened the form. */
  here?: {
    as: 'following' | 'once';
    /** whether it carries the names of that place, too: those are looked up before it is sent */
    named?: true;
    /** said while the place isn't known; without this text the record may be sent without */
    required?: string;
  };
  /** places on a map that can be moved, by where the record keeps them */
  places?: readonly { name: string; lat: string; lng: string }[];
}

/** How the record is sent, and what follows. */
interface Sending {
  /** Without a button nothing can be entered any more. */
  button?: string;
  /**
   * Why the record can't be sent as it is. Fields and photos tell for themselves what is missing; an empty text stands
   * for what another part of the form tells.
   */
  missing?: (record: Values) => string | undefined;
  /** What goes out whole, as its list has it. */
  needs?: (record: Values) => Needed | undefined;
  /** Why the server wouldn't take it: asked just before it is sent. */
  refused?: (record: Values) => Promise<string | undefined>;
  request: (record: Values, along: Along) => readonly [rte: string, body: object];
  /**
   * For a change that is done or not: `stored` says how far that is and `to` how far then; what is entered for it the
   * server doesn't show.
   */
  step?: Step & { to: Values };
  texts?: OutcomeTexts;
  /**
   * Is told of the photos once it has arrived, to send what goes with it. Who closed the app before that saves it again.
   */
  after?: (photos: Values) => unknown;
  /** The next one is entered right after it, and begins with these values of it. */
  repeats?: readonly string[];
  /**
   * The same form for another day, if it is one for a day. It moves on with the clock until something is entered; that
   * keeps its own day, unless the user changes it on a later one and says that it is for that.
   */
  on?: (day: string) => RecordForm;
}

/** What is said of the outcome. */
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
  /** how long it stays why the record can't be sent */
  missingMs?: number;
  /** below the name of each photo until it is taken */
  take?: string;
  /** at the photos while there is none, and once one was taken */
  noPhoto?: string;
  photo?: string;
  /** after a success without data, where that is a refusal */
  missing?: string;
  /** beside what stands at the fields while something is missing there */
  incomplete?: string;
}

/** What a record is asked by, and how it is sent. */
export interface RecordForm extends Begun, AskedValues, Places, Sending {}

/** The same form, made for the record as it is now. */
export type Renewed = RecordForm & {
  /** why nothing of it can be changed any more */
  whyNot: string | undefined;
};

/** What becomes of it at the server. */
type Findable =
  /** a new record: where the server lists it, and what it is added to */
  | { listed: (owner: Owner) => Listed; under: Under | 'nothing'; finder?: never; anew?: never }
  /** the same where no list tells it */
  | { finder: () => Finder; under: Under | 'nothing'; listed?: never; anew?: never }
  /**
   * A change: the form for the record as the server has it now, null when that is gone, undefined when nobody can
   * tell. What the user has changed goes over it. `sent` went out before without a reply, if something did.
   */
  | {
      anew: (look: Look, sent?: Sent) => Promise<Renewed | null | undefined>;
      listed?: never;
      finder?: never;
      under?: never;
    };

/** A form that can be opened. */
export type OpenForm = RecordForm & Findable;

/** The photos that a form asks for by name. */
export const slotsOf = ({ photos }: Pick<RecordForm, 'photos'>) =>
  photos && !('limit' in photos) ? photos : [];
