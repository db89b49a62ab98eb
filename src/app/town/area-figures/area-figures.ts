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

/** A route that figures are loaded from, with its options. `as` converts the data of the reply. */
export type AreaQuestion<Shown> = readonly [
  rte: string,
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- each route has data of its own
  options?: ReadOptions & { as?: (data: any) => Shown },
];

/** A figure above the rows. */
export interface AreaSum<Row> extends Figure {
  /** If set, a tap on the figure shows only the rows for which this returns true. */
  counts?: (row: Row) => boolean;
}

/** How the rows of one level are shown, such as all towns. Rows can only be tapped if `into` or `opens` is set. */
interface AreaLevel<Row> {
  heading?: string;
  /** replaces the screen's heading */
  title?: string;
  /** name of the area that the rows belong to, such as their town */
  within?: string;
  /** label of the button that leads back to the first level. Default: `reset` */
  out?: string;
  /** heading of the column with the row numbers. Default: `Sno`. With an empty text, rows have no numbers */
  number?: string;
  /** If empty, there is no table: the projected content shows the rows. */
  columns: readonly AreaColumn<Row>[];
  /** number of figures per line on a phone. Default: up to three */
  across?: number;
  /** Splits a row into several lines, such as a town into its types of roads. The second column names the lines. */
  parts?: (row: Row) => readonly Row[];
  /** For rows that open a smaller area on the same screen: returns that area. */
  into?: (row: Row) => Partial<Row>;
  /** For rows that open another screen: returns its address, and the record to open it with. */
  opens?: (row: Row, wanted: Wanted<Row>) => readonly [address: string, record?: unknown];
}

/** Configuration of `<app-area-figures>`: a screen with figures of the state, its towns and their secretariats. */
export interface AreaFigures<Row extends object, Shown = readonly Row[], Sums = Shown> {
  heading: string;
  /** address that the back button of the first level opens. Default: the dashboard */
  back?: string;
  /** shows the menu button in place of the back button */
  menu?: true;
  /** Returns the area that the screen starts with. Default: the one that the user works for. */
  own?: (user: UserRecord | undefined) => Partial<Row>;
  /** the area that stands for the whole state, if state officers start with a town. Default: an empty record */
  state?: Partial<Row>;
  /**
   * Settings of the day picker. `ago`: the default day, as the number of days before today. `upToToday`: later days
   * can't be chosen. `resets`: "Reset" shows the default day at once, without a confirmation.
   */
  day?: { ago?: number; upToToday?: true; resets?: true };
  /** the action after which the screen returns to the area that it started with. Default: none */
  restarts?: 'another day' | 'refresh';
  /** Returns the server route that the rows are loaded from. */
  asks: (wanted: Wanted<Row>) => AreaQuestion<Shown>;
  /** Returns the figures if the previous screen has passed them on: then they aren't requested again. */
  given?: (opened: unknown) => Shown | undefined;
  /** Returns the rows that the server's data contains. Not needed if the data itself is an array of rows. */
  rows?: (shown: Shown) => readonly Row[];
  /** Filters the rows, for example by a choice on the screen. */
  only?: (row: Row) => boolean;
  /** the figures above the rows, such as totals */
  sums?: {
    heading: string;
    /** Returns the route of these figures. Default: they are calculated from the data of the rows. */
    asks?: (wanted: Wanted<Row>) => AreaQuestion<Sums>;
    /** whether the rows are requested first, and the figures above them afterwards */
    last?: true;
    /** Returns the figures. Until their data is loaded, `sums` is undefined: then return labels without values. */
    figures: (sums: Sums | undefined, place: Partial<Row>) => readonly AreaSum<Row>[];
    /**
     * Returns the label of the figure that is selected when the screen opens, as if the user had tapped it: the table
     * shows only the rows that it counts.
     */
    chosen?: (opened: unknown) => string | undefined;
  };
  level: (place: Partial<Row>, shown: Shown | undefined) => AreaLevel<Row>;
}
