import type { Area } from '@app/town/area-figures/area.records';

/** Taxes demanded (`dmnd`) and collected (`clctn`). `arr`: arrears, `pnlty`: penalties. */
export interface TaxAmounts {
  crnt_yr_dmnd_ct?: number;
  crnt_yr_clctn_ct?: number;
  arr_dmnd_ct?: number;
  arr_clctn_ct?: number;
  crnt_yr_pnlty_dmnd_ct?: number;
  crnt_yr_pnlty_clctn_ct?: number;
  arr_pnlty_dmnd_ct?: number;
  arr_pnlty_clctn_ct?: number;
}

export interface TaxTotalRow extends TaxAmounts {
  /** 1: property tax, 2: water tax */
  tx_type_id: number | string;
}

/** Totals of one tax in a secretariat or a town. */
export interface HouseholdTaxRow extends TaxTotalRow, Area {
  ttl_hs_hld?: number;
}

/** Totals of one type of property or water connection. */
export interface AssessmentTaxRow {
  tx_type_id: number | string;
  prprty_typ_id: number | string | null;
  ttl_assmnt_ct?: number;
  ttl_dmnd?: number;
  ttl_clctn?: number;
  prcnt?: number | string;
}

/** Passed to the tax screen by a tap on an area in a list. */
export interface OpenedTaxArea {
  name?: string;
  /** id of the town whose list the back button returns to */
  town?: string;
}
