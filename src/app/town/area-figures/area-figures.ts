import { ReadOptions } from '@app/providers/api-service/ask';
import { UserRecord } from '@app/providers/api-service/session.records';
import { AreaColumn } from '@app/ui/area-table/area-table.component';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';

/** What figures are asked for. */
export interface Wanted<Row> {
  place: Partial<Row>;
  /** where the user began */
  own: Partial<Row>;
  /** `2026-12-24` */
  day: string;
}

/** A route, and how it is read; `as` makes what is shown of what it brings. */
export type AreaQuestion<Shown> = readonly [
  rte: string,
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- whatever the route brings
  options?: ReadOptions & { as?: (data: any) => Shown },
];

export interface AreaSum<Row> extends Figure {
  /** Tapped, it leaves the rows that it counts. */
  counts?: (row: Row) => boolean;
}

/** The rows of one level. Without `into` and `opens` they lead no further. */
interface AreaLevel<Row> {
  heading?: string;
  /** in place of the screen's heading */
  title?: string;
  /** the place that the rows lie in */
  within?: string;
  /** what the button is called that leads out of there */
  out?: string;
  /** stands above the rows' numbers; an empty text for rows without */
  number?: string;
  /** Without any the rows aren't listed: what stands in the screen shows them. */
  columns: readonly AreaColumn<Row>[];
  /** how many figures stand in a line, at most three */
  across?: number;
  /** the lines that a row is made up of, where it has several */
  parts?: (row: Row) => readonly Row[];
  /** the place that a row leads down to, on the same screen */
  into?: (row: Row) => Partial<Row>;
  /** another screen, and what it is opened with */
  opens?: (row: Row, wanted: Wanted<Row>) => readonly [address: string, record?: unknown];
}

/** The words and routes of a screen with figures of the state, its towns and their secretariats. */
export interface AreaFigures<Row extends object, Shown = readonly Row[], Sums = Shown> {
  heading: string;
  /** where the way back leads from the first level; else to the dashboard */
  back?: string;
  /** shows the menu in place of a way back */
  menu?: true;
  /** where a user begins, if that isn't their place of work */
  own?: (user: UserRecord | undefined) => Partial<Row>;
  /** how the whole state is asked for by who comes back to it, if not by the place where they began */
  state?: Partial<Row>;
  /**
   * With a day, the one that it begins with, counted back from today, whether no later one can be chosen, and whether
   * "Reset" shows that one at once.
   */
  day?: { ago?: number; upToToday?: true; resets?: true };
  /** What brings the user back to where they began. */
  restarts?: 'another day' | 'refresh';
  asks: (wanted: Wanted<Row>) => AreaQuestion<Shown>;
  /** what the screen before it has brought already */
  given?: (opened: unknown) => Shown | undefined;
  /** where more than rows is shown */
  rows?: (shown: Shown) => readonly Row[];
  /** which of them a choice on the screen leaves */
  only?: (row: Row) => boolean;
  /** what the rows come to */
  sums?: {
    heading: string;
    /** their own route, where the rows don't bring them */
    asks?: (wanted: Wanted<Row>) => AreaQuestion<Sums>;
    /** whether that is asked after the rows */
    last?: true;
    /** without values until they have come */
    figures: (sums: Sums | undefined, place: Partial<Row>) => readonly AreaSum<Row>[];
    /** the label of the figure that is chosen at first */
    chosen?: (opened: unknown) => string | undefined;
  };
  level: (place: Partial<Row>, shown: Shown | undefined) => AreaLevel<Row>;
}
