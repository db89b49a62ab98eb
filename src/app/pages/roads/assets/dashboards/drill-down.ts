import { AreaColumn } from '@app/ui/area-table/area-table.component';
import { CountCard } from './count-card.component';
import { Area, Town } from '@app/town/area-figures/area.records';

/** Configuration of `<app-drill-down>`: figures by town, and by secretariat within a town. */
export interface DrillDown<Row extends Area = Area, Data = unknown> {
  heading: string;
  rte: string;
  /** additional values for the body of the request */
  asks?: object;
  /** the route that lists the towns. Default: the reply with the figures also contains them */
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
  /** for rows with several lines, such as one for each type of road: returns these lines */
  parts?: (row: Row) => readonly Row[];
  towns?: readonly Town[];
}
