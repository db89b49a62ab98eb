import { AreaColumn } from '@app/ui/area-table/area-table.component';
import { CountCard } from './count-card.component';
import { Area, Town } from '@app/town/area-figures/area.records';

/** Configuration of `<app-drill-down>`: figures by town and secretariat. */
export interface DrillDown<Row extends Area = Area, Data = unknown> {
  heading: string;
  rte: string;
  /** additional values for the request */
  asks?: object;
  /** route that lists the towns. Default: they come with the figures */
  towns?: string;
  /** label of the checkbox that hides areas without figures */
  having: string;
  sorts?: boolean;
  read: (data: Data | null) => Figures<Row>;
  /** address that a tap on a secretariat opens */
  opens: string;
}

export interface Figures<Row extends Area> {
  card?: CountCard;
  rows: readonly Row[];
  /** columns after the name of the town or secretariat */
  columns: readonly AreaColumn<Row>[];
  /** splits a row into lines, such as one for each type of road */
  parts?: (row: Row) => readonly Row[];
  towns?: readonly Town[];
}
