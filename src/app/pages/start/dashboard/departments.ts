import type { DepartmentRow } from './work-dashboard.records';

/** If the server sends only one of a department's two names, uses it for both. */
export const departmentsOf = (rows: DepartmentRow[] | null): DepartmentRow[] =>
  (rows ?? []).map(({ app_dprt_nm, dprt_nm, ...row }) => ({
    ...row,
    app_dprt_nm: app_dprt_nm ?? dprt_nm,
    dprt_nm: dprt_nm ?? app_dprt_nm,
  }));
