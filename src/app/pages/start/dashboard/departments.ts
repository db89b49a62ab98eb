import type { DepartmentRow } from './work-dashboard.records';

/** If one of a department's two names is missing, uses the other for both. */
export const departmentsOf = (rows: DepartmentRow[] | null): DepartmentRow[] =>
  (rows ?? []).map(({ app_dprt_nm, dprt_nm, ...row }) => ({
    ...row,
    app_dprt_nm: app_dprt_nm ?? dprt_nm,
    dprt_nm: dprt_nm ?? app_dprt_nm,
  }));
