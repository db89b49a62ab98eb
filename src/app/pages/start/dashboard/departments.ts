import type { DepartmentRow } from './work-dashboard.records';

/** The server writes a department's name in one of two fields. */
export const departmentsOf = (rows: DepartmentRow[] | null): DepartmentRow[] =>
  (rows ?? []).map((row) => ({ ...row, app_dprt_nm: row.app_dprt_nm ?? row.dprt_nm }));
