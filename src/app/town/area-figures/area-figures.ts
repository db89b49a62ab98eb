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
export type AreaRequest<TableData> = readonly [
  rte: string,
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- each route has data of its own
  options?: ReadOptions & { convert?: (data: any) => TableData },
];

export interface AreaTotal<Row> extends Figure {
  /** A tap on the figure shows only the rows for which this returns true. */
  includes?: (row: Row) => boolean;
}

/** The table of one area, such as the state with its towns. */
interface AreaTableSettings<Row> {
  heading?: string;
  /** replaces the screen's heading */
  title?: string;
  /** name of the area that the rows are in, such as a town */
  parentName?: string;
  /** text of the button that returns to the largest area, such as the state. Default: `reset` */
  resetLabel?: string;
  /** heading above the row numbers. If it is an empty text, rows have no numbers */
  numberHeading?: string;
  /** If empty, no table is shown. */
  columns: readonly AreaColumn<Row>[];
  /** number of figures per line on a phone. Default: up to three */
  figuresPerLine?: number;
  /** Splits a row into several lines, such as one for each type of road. */
  splitRow?: (row: Row) => readonly Row[];
  /** Returns the smaller area that a tap on the row opens. */
  areaOf?: (row: Row) => Partial<Row>;
  /** Returns the screen that a tap on the row opens. */
  screenOf?: (row: Row, query: AreaQuery<Row>) => readonly [address: string, record?: unknown];
}

/** Configures `<app-area-figures>`, a screen with figures by town or secretariat. */
export interface AreaFigures<Row extends object, TableData = readonly Row[], TotalsData = TableData> {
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
  request: (query: AreaQuery<Row>) => AreaRequest<TableData>;
  /** Returns the figures if the previous screen has passed them on. */
  figuresFromPreviousScreen?: (openedRecord: unknown) => TableData | undefined;
  /** Returns the rows, if the server's data isn't simply a list of them. */
  rows?: (tableData: TableData) => readonly Row[];
  includes?: (row: Row) => boolean;
  /** the figures above the table, such as totals */
  totals?: {
    heading: string;
    /** Returns the route of these figures. Default: they come with the table's rows. */
    request?: (query: AreaQuery<Row>) => AreaRequest<TotalsData>;
    /** whether to request these figures after the table's rows. Default: before them */
    loadsLast?: true;
    /** Until `totals` is loaded, return labels without values. */
    figures: (totals: TotalsData | undefined, area: Partial<Row>) => readonly AreaTotal<Row>[];
    /** Returns the label of the figure that is selected at first. */
    initialSelection?: (openedRecord: unknown) => string | undefined;
  };
  table: (area: Partial<Row>, tableData: TableData | undefined) => AreaTableSettings<Row>;
}
