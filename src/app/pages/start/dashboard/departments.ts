import type { DepartmentRow } from './work-dashboard.records';

export const fillInDepartmentNames = (rows: DepartmentRow[] | null): DepartmentRow[] =>
  (rows ?? []).map(({ app_dprt_nm, dprt_nm, ...row }) => ({
    ...row,
    app_dprt_nm: app_dprt_nm ?? dprt_nm,
    dprt_nm: dprt_nm ?? app_dprt_nm,
  }));
