import type { Listed, Looks } from '@app/providers/api-service/looks';
import type { Owner } from '@app/providers/api-service/svm-in-use';
import type { Fix } from '@app/providers/device/position';
import type { PositionSample } from '@app/providers/location-fetch.records';
import type { Point } from '@app/providers/point';
import type { Look } from '@app/providers/sent';
import type { Field, Values } from '@app/ui/fields/fields';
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
  /** whether the photo belongs to a record, if not to every one */
  when?: (record: Values) => boolean;
}

/** Several photos of one thing. */
interface Album {
  label: string;
  /** where the record keeps the list of them */
  photos: string;
  limit: number;
  /** said while there is none */
  required?: string;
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

/** The options of a field that the server lists, by the keys of their id and name, or what makes the name. */
export interface OptionList {
  field: string;
  /** Options that belong to what is chosen elsewhere have no route before that. */
  rte: string | ((record: Values) => string | undefined);
  /** where the reply has the rows, if it isn't made up of them */
  in?: string;
  id: string;
  name: string | ((row: Values) => string);
  /** whether one that has no other beside it is chosen by itself */
  choosesOnly?: boolean;
}

/** What a record is asked by, and how it is sent. All keys are the record's own. */
export interface RecordForm {
  /** tells what is entered here from what is entered for others */
  name: string;
  /** whose it is, if that isn't the secretariat in use */
  owner?: Owner;
  heading: string;
  button: string;
  /** the record as it begins */
  record?: Values;
  /** what is shown of it above the fields */
  about?: (record: Values) => LabelRow[];
  /** Is told of the record as it changes: to load what `about` shows of it. */
  follow?: (record: Values) => unknown;
  /** the heading that unfolds it, if it isn't in sight at once */
  folded?: string;
  /** what holds for all fields, above them */
  note?: string;
  fields?: readonly Field[];
  /** whether fields and photos that an answer has opened are empty again once another one has closed them */
  forgets?: true;
  lists?: readonly OptionList[];
  /** places on a map that can be moved, by where the record keeps them */
  places?: readonly { name: string; lat: string; lng: string }[];
  photos?: readonly PhotoSlot[];
  /** in place of those: as many as the user takes */
  album?: Album;
  /** what a record carries of a photo, if not its address at the server */
  photoAs?: (photo: { url: string; image: string }) => unknown;
  /** Photos that the record has, below what is shown of it. */
  shown?: readonly RecordPhoto[];
  /** Whether the record tells where the user is: as they save it, or as they opened the form. */
  here?: 'following' | 'once';
  /** whether it carries the names of that place, too: those are looked up before it is sent */
  named?: true;
  /** said while that isn't known: without this text it may be sent without */
  nowhere?: string;
  /** the heading of a map of that place */
  map?: string;
  /**
   * A place that is chosen on the map, by where the record keeps it, and what is said while it is missing. The
   * map begins where the user is, else `near` something known.
   */
  place?: { lat: string; lng: string; required: string; near?: Point };
  /**
   * Why it can't be sent: what is missing, a photo for example, or what the server knows. Fields tell for
   * themselves what is missing.
   */
  missing?: (record: Values) => string | undefined | Promise<string | undefined>;
  /**
   * For a change: the same form for the record as the server has it by now, null when that is gone, undefined when
   * nobody can tell. What the user has changed goes over it.
   */
  anew?: () => Promise<RecordForm | null | undefined>;
  /** For a new record: where the server lists it. After a lost reply it is looked for there. */
  listed?: (owner: Owner) => Listed;
  /** For what is neither, such as the figures of a day: how the app finds out whether it has arrived. */
  look?: (looks: Looks) => Look;
  /** the field that this is asked of as soon as it is chosen: what can't be is taken back */
  early?: string;
  /** whether the user has chosen what that field begins with: then it is told, too */
  isChosen?: boolean;
  /** said beside what stands at the fields */
  incomplete?: string;
  /** said after a success without data, where that is a refusal */
  missingData?: string;
  request: (record: Values, along: Along) => readonly [rte: string, body: object];
  /** the outcome, and how long it is shown in ms */
  done: string;
  /** whether the server's own text goes before that */
  says?: boolean;
  failed?: string;
  /** said when the server refuses without a reason, if not the same */
  unexplained?: string;
  /** said when the server refuses for a certain reason, by the status that tells it */
  refusals?: Readonly<Record<number, string>>;
  ms?: number;
  /** heading of an alert that says why the server refused, if a message is too short for that */
  alert?: string;
  /**
   * Is told of the photos once it has arrived, to send what goes with it. Who closed the app before that saves it again.
   */
  after?: (photos: Values) => unknown;
  /** whether the next one is entered right after it */
  repeats?: boolean;
  /** values that the next one begins with */
  keeps?: readonly string[];
  /** the address of what was saved, by its new id: there the user goes on */
  next?: (id: string) => string;
  /** the button that gives up the changes, and what is said then */
  cancel?: readonly [button: string, done: string];
  /**
   * The same form for another day, if it is one for a day. It moves on with the clock until something is entered; what
   * comes back later keeps its own.
   */
  on?: (day: string) => RecordForm | Promise<RecordForm | undefined>;
  /** whether it may be left half done, to go on with later */
  stays?: boolean;
  /** whether nothing can be entered any more: it is only looked at */
  over?: boolean;
}
