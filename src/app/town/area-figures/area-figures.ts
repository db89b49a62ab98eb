import { ReadOptions } from '@app/providers/api-service/ask';
import { UserRecord } from '@app/providers/api-service/session.records';
import { AreaColumn } from '@app/ui/area-table/area-table.component';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';

/** The area and the day that figures are requested for. */
export interface Wanted<Row> {
  place: Partial<Row>;
  /** the area that the screen started with */
  own: Partial<Row>;
  /** as `2026-12-24` */
  day: string;
}

/** The route that figures are loaded from. `as` converts the data of the reply. */
export type AreaQuestion<Shown> = readonly [
  rte: string,
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- each route has data of its own
  options?: ReadOptions & { as?: (data: any) => Shown },
];

/** A figure above the rows. */
export interface AreaSum<Row> extends Figure {
  /** Whether the figure counts a row. A tap on the figure hides all other rows. */
  counts?: (row: Row) => boolean;
}

/** How the rows of an area are shown, such as the state's towns. */
interface AreaLevel<Row> {
  heading?: string;
  /** replaces the screen's heading */
  title?: string;
  /** name of the area that the rows are in, such as a town */
  within?: string;
  /** text of the button that returns to the largest area, such as the state. Default: `reset` */
  out?: string;
  /** heading of the row numbers. Default: `Sno`; empty: no numbers */
  number?: string;
  /** If empty, there is no table, only projected content. */
  columns: readonly AreaColumn<Row>[];
  /** number of figures per line on a phone. Default: up to three */
  across?: number;
  /** Splits a row into several lines, such as a town's types of roads. */
  parts?: (row: Row) => readonly Row[];
  /** Returns the smaller area that a tap on the row opens. */
  into?: (row: Row) => Partial<Row>;
  /** Returns the screen that a tap on the row opens, and the record for it. */
  opens?: (row: Row, wanted: Wanted<Row>) => readonly [address: string, record?: unknown];
}

/** Configures `<app-area-figures>`, a screen with figures by town or secretariat. */
export interface AreaFigures<Row extends object, Shown = readonly Row[], Sums = Shown> {
  heading: string;
  /** where the first level's back button leads. Default: the dashboard */
  back?: string;
  /** shows the menu button in place of the back button */
  menu?: true;
  /** Returns the area that the screen starts with. Default: the user's own. */
  own?: (user: UserRecord | undefined) => Partial<Row>;
  /** the area that stands for the whole state. Default: an empty record */
  state?: Partial<Row>;
  /**
   * The day picker. `ago`: the default day, in days before today. `upToToday`: no later days. `resets`: "Reset" loads
   * the default day at once, without "OK".
   */
  day?: { ago?: number; upToToday?: true; resets?: true };
  /** whether choosing another day or a refresh brings the user back to the starting area */
  restarts?: 'another day' | 'refresh';
  /** Returns the route that the rows are loaded from. */
  asks: (wanted: Wanted<Row>) => AreaQuestion<Shown>;
  /** Returns the figures if the previous screen has passed them on. */
  given?: (opened: unknown) => Shown | undefined;
  /** Returns the rows in the server's data. Default: the data itself. */
  rows?: (shown: Shown) => readonly Row[];
  /** Filters the rows, for example by a choice on the screen. */
  only?: (row: Row) => boolean;
  /** the figures above the rows, such as totals */
  sums?: {
    heading: string;
    /** Returns these figures' own route. Default: that of the rows. */
    asks?: (wanted: Wanted<Row>) => AreaQuestion<Sums>;
    /** requests these figures after the rows, not before them */
    last?: true;
    /** Returns the figures. Until `sums` is loaded, return labels without values. */
    figures: (sums: Sums | undefined, place: Partial<Row>) => readonly AreaSum<Row>[];
    /** Returns the label of the figure that is selected at first. */
    chosen?: (opened: unknown) => string | undefined;
  };
  level: (place: Partial<Row>, shown: Shown | undefined) => AreaLevel<Row>;
}
