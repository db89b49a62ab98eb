import type { Point } from '@app/providers/position/point';
import type { LabelRow } from '@app/ui/label-rows/label-rows.component';
import type { RecordPhoto } from '@app/ui/photo-strip/photo-strip.component';
import type { Tone } from '@app/ui/status-badge/status-badge.component';

/** What stands under one tab, from top to bottom. One that tells nothing here shows the screen's own template. */
interface RecordTab<Row> {
  name: string;
  /** a map of where it stands, and of its ground */
  map?: (row: Row) => { at?: Point; ground?: Point[] };
  /** what stands above the map: then that comes first, else below the rows */
  mapHeading?: string;
  heading?: string;
  rows?: (row: Row) => readonly LabelRow[];
  photos?: (row: Row) => readonly RecordPhoto[];
  /** said while there are none */
  noPhotos?: string;
  /** whether it has a next step of its own, in place of those of the record */
  alone?: boolean;
}

/** Something that can be done about a record. What it hands back is shown at once. */
export interface RecordStep<Row> {
  name: string;
  go: (row: Row) => Promise<Partial<Row> | undefined | void>;
}

/** A kind of record that is shown under tabs first, and then changed. `Data` is what the server sends of it. */
export interface RecordView<Row extends object, Data = Row> {
  heading: string;
  /** address of the list: there the way back leads when no screen is before this one */
  back: string;
  /** the route that knows it, and the record in its reply */
  from: (id: string) => string;
  find: (data: Data | null, id: string) => Row | undefined;
  /** said when it isn't there, and when it didn't come */
  none: string;
  failed?: string;
  /** what stands above that */
  trouble?: string;
  /** said when the server refused it without a reason, if not the same */
  unexplained?: string;
  /** what one is called, and a line below that */
  name: (row: Row) => string;
  below?: (row: Row) => string;
  status?: (row: Row) => readonly [name: string, as: Tone];
  tabs: Readonly<Record<string, RecordTab<Row>>>;
  steps?: (row: Row) => readonly RecordStep<Row>[];
  /** whether these stand above what a tab tells */
  stepsFirst?: true;
  /** Changes it; by the name of its `form` what was begun there goes on as the record opens. */
  edit: RecordStep<Row> & { form?: (row: Row) => string };
}
