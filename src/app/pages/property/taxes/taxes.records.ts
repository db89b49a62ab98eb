import type { Area } from '@app/town/area-figures/area.records';

/** Amounts asked for and paid. */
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

/** The whole of a tax: 1 property, 2 water. */
export interface TaxTotalRow extends TaxAmounts {
  tx_type_id: number | string;
}

/** The figures of a secretariat or a town, with its households. */
export interface HouseholdTaxRow extends TaxTotalRow, Area {
  ttl_hs_hld?: number;
}

/** One type of property, or of water connection. */
export interface AssessmentTaxRow {
  tx_type_id: number | string;
  prprty_typ_id: number | string | null;
  ttl_assmnt_ct?: number;
  ttl_dmnd?: number;
  ttl_clctn?: number;
  prcnt?: number | string;
}

/** What has led to a place: its name there and, to a secretariat, its town. */
export interface TaxesFrom {
  name?: string;
  town?: string;
}
