import { ReadOptions } from '@app/providers/api-service/api';
import { UserRecord } from '@app/providers/api-service/session.records';
import { AreaColumn } from '@app/ui/area-table/area-table.component';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';

/** The area and the day that figures are requested for. */
export interface AreaQuery<Row> {
  area: Partial<Row>;
  /** the area that the screen showed first, such as the user's town */
  startArea: Partial<Row>;
  /** date, such as `2026-12-24` */
  day: string;
}

/** The request that loads the figures of an area. */
export type AreaRequest<Shown> = readonly [
  rte: string,
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- each route has data of its own
  options?: ReadOptions & { convert?: (data: any) => Shown },
];

export interface AreaTotal<Row> extends Figure {
  /** A tap on the figure shows only the rows for which this returns true. */
  includes?: (row: Row) => boolean;
}

/** The table of one area, such as the state with its towns. */
interface AreaLevel<Row> {
  heading?: string;
  /** replaces the screen's heading */
  title?: string;
  /** name of the area that the rows are in, such as a town */
  parentName?: string;
  /** text of the button that returns to the largest area, such as the state. Default: `reset` */
  resetLabel?: string;
  /** heading above the row numbers. If it is an empty text, rows have no numbers */
  number?: string;
  /** If empty, no table is shown. */
  columns: readonly AreaColumn<Row>[];
  /** number of figures per line on a phone. Default: up to three */
  figuresPerLine?: number;
  /** Splits a row into several lines, such as one for each type of road. */
  splitRow?: (row: Row) => readonly Row[];
  /** Returns the smaller area that a tap on the row opens. */
  areaOf?: (row: Row) => Partial<Row>;
  /** Returns the screen that a tap on the row opens. */
  screenOf?: (row: Row, wanted: AreaQuery<Row>) => readonly [address: string, record?: unknown];
}

/** Configures `<app-area-figures>`, a screen with figures by town or secretariat. */
export interface AreaFigures<Row extends object, Shown = readonly Row[], Sums = Shown> {
  heading: string;
  /** address for the back button. Default: the dashboard */
  back?: string;
  menu?: true;
  /** Returns the area that the screen starts with. Default: the user's own. */
  startArea?: (user: UserRecord | undefined) => Partial<Row>;
  /**
   * the row that stands for the whole state, such as `{ ulb_id: '' }`. Default: the area that the screen
   * starts with, or `{}` if that is a town
   */
  state?: Partial<Row>;
  day?: {
    /** the default day, in days before today */
    daysAgo?: number;
    endsToday?: true;
    /** whether "Reset" loads the default day at once, without "OK" */
    resetsAtOnce?: true;
  };
  returnsToStartOn?: 'another day' | 'refresh';
  request: (wanted: AreaQuery<Row>) => AreaRequest<Shown>;
  /** Returns the figures if the previous screen has passed them on. */
  passedFigures?: (opened: unknown) => Shown | undefined;
  /** Returns the rows, if the server's data isn't simply a list of them. */
  rows?: (shown: Shown) => readonly Row[];
  includes?: (row: Row) => boolean;
  /** the figures above the table, such as totals */
  totals?: {
    heading: string;
    /** Returns the route of these figures. Default: they come with the table's rows. */
    request?: (wanted: AreaQuery<Row>) => AreaRequest<Sums>;
    /** whether to request these figures after the table's rows. Default: before them */
    loadsLast?: true;
    /** Until `sums` is loaded, return labels without values. */
    figures: (totals: Sums | undefined, place: Partial<Row>) => readonly AreaTotal<Row>[];
    /** Returns the label of the figure that is selected at first. */
    initialSelection?: (opened: unknown) => string | undefined;
  };
  level: (place: Partial<Row>, shown: Shown | undefined) => AreaLevel<Row>;
}
