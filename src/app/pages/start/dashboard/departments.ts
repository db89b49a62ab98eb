import type { DepartmentRow } from './work-dashboard.records';

/** The server may leave out one of a department's two names: the other one stands for it. */
export const departmentsOf = (rows: DepartmentRow[] | null): DepartmentRow[] =>
  (rows ?? []).map(({ app_dprt_nm, dprt_nm, ...row }) => ({
    ...row,
    app_dprt_nm: app_dprt_nm ?? dprt_nm,
    dprt_nm: dprt_nm ?? app_dprt_nm,
  }));
