import { AreaColumn } from '@app/ui/area-table/area-table.component';
import { CountCard } from './count-card.component';
import { Area, Town } from '@app/town/area-figures/area.records';

/** Figures of towns, and of the secretariats in one of them. */
export interface DrillDown<Row extends Area = Area, Data = unknown> {
  heading: string;
  rte: string;
  /** what it asks for beside the place and what the user chooses */
  asks?: object;
  /** the route that lists the towns, where the figures come without them */
  towns?: string;
  /** the box that leaves out places without any */
  having: string;
  /** whether the user can have the places sorted */
  sorts?: boolean;
  /** A reply may come without data. */
  read: (data: Data | null) => Figures<Row>;
  /** where a secretariat leads */
  opens: string;
}

export interface Figures<Row extends Area> {
  /** of all rows together, where the server has them */
  card?: CountCard;
  rows: readonly Row[];
  /** beside the place's name */
  columns: readonly AreaColumn<Row>[];
  /** the lines that a row is made up of, where it has several */
  parts?: (row: Row) => readonly Row[];
  towns?: readonly Town[];
}
