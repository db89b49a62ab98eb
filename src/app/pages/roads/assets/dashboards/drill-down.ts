import { AreaColumn } from '@app/ui/area-table/area-table.component';
import { CountCard } from './count-card.component';
import { Area, Town } from '@app/town/area-figures/area.records';

/** Configuration of `<app-drill-down>`: figures by town, and by secretariat within a town. */
export interface DrillDown<Row extends Area = Area, Data = unknown> {
  heading: string;
  rte: string;
  /** the route that lists the towns. Default: the reply with the figures also contains them */
  asks?: object;
  /** the route that lists the towns. Default: the figures are loaded together with the towns */
  towns?: string;
  /** label of the checkbox that hides towns and secretariats without any figures */
  having: string;
  /** whether there is a button to sort the rows */
  sorts?: boolean;
  /** Converts the data of the reply, which may be null, to figures. */
  read: (data: Data | null) => Figures<Row>;
  /** address of the screen that a tap on a secretariat opens */
  opens: string;
}

export interface Figures<Row extends Area> {
  /** the card with the totals, if the server sends them */
  card?: CountCard;
  rows: readonly Row[];
  /** the columns after the name of the town or the secretariat */
  columns: readonly AreaColumn<Row>[];
  /** returns the lines of a row, if rows consist of several */
  parts?: (row: Row) => readonly Row[];
  towns?: readonly Town[];
}
