import { Field, Values } from '@app/ui/fields/fields';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';

/** A photo that a form asks for. */
export interface PhotoSlot {
  caption: string;
  /** where the record keeps it */
  photo: string;
  /** and where it was taken, if that counts */
  lat?: string;
  lng?: string;
}

/** What a record is asked by, and how it is sent. All keys are the record's own. */
export interface RecordForm {
  /** tells what is entered here from what is entered for others */
  name: string;
  heading: string;
  button: string;
  /** the record as it begins */
  record?: Values;
  /** what is shown of it above the fields */
  about?: (record: Values) => LabelRow[];
  /** what holds for all fields, above them */
  note?: string;
  fields?: readonly Field[];
  /** places on a map that can be moved, by where the record keeps them */
  places?: readonly { name: string; lat: string; lng: string }[];
  photos?: readonly PhotoSlot[];
  /** What it can't be sent without, a photo for example. Fields tell for themselves what is missing. */
  missing?: (record: Values) => string | undefined;
  request: (record: Values) => readonly [rte: string, body: object];
  /** the outcome, and how long it is shown in ms */
  done: string;
  ms?: number;
  /** whether the next one is entered right after it */
  repeats?: boolean;
}
