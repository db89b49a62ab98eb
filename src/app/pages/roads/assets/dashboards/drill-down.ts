import { AreaColumn } from '@app/ui/area-table/area-table.component';
import { CountCard } from './count-card.component';
import { Area, Town } from '@app/town/area-figures/area.records';

/** Configuration of `<app-drill-down>`: figures by town and secretariat. */
export interface DrillDownSettings<Row extends Area = Area, Data = unknown> {
  heading: string;
  rte: string;
  /** additional values for the request */
  requestValues?: object;
  /** route that lists the towns. Default: they come with the figures */
  townsRoute?: string;
  /** label of the checkbox that hides areas without figures */
  filterLabel: string;
  isSortable?: boolean;
  convert: (data: Data | null) => DrillDownFigures<Row>;
  /** address that a tap on a secretariat opens */
  secretariatAddress: string;
}

export interface DrillDownFigures<Row extends Area> {
  card?: CountCard;
  rows: readonly Row[];
  /** columns after the name of the town or secretariat */
  columns: readonly AreaColumn<Row>[];
  /** splits a row into lines, such as one for each type of road */
  splitRow?: (row: Row) => readonly Row[];
  towns?: readonly Town[];
}
