import { route } from '@app/providers/api-service/route';
import type { HouseholdTaxRow } from './taxes.records';

export type Level = 'svm' | 'ulb' | 'state';

/** The three dashboards: one screen, with these settings. */
export const LEVELS: Record<
  Level,
  {
    title: string;
    /** where the names of places stand that it may show, the smallest first */
    places: readonly ('svm_nm' | 'ulb_nm')[];
    /** name of a row, and where it leads */
    row?: { heading: string; name: 'svm_nm' | 'ulb_nm'; id: keyof HouseholdTaxRow; to: Level };
  }
> = {
  svm: { title: 'Sachivalayam Municipal Taxes', places: ['svm_nm', 'ulb_nm'] },
  ulb: {
    title: 'ULB Municipal Taxes',
    places: ['ulb_nm'],
    row: { heading: 'Sachivalayam', name: 'svm_nm', id: 'svm_id', to: 'svm' },
  },
  state: {
    title: 'State Municipal Taxes',
    places: [],
    row: { heading: 'ULB', name: 'ulb_nm', id: 'ulb_id', to: 'ulb' },
  },
};

/** The routes of the totals, the households and the types, of one place or of all that the user sees. */
export function routesOf(level: Level, id: string | undefined) {
  if (!id)
    return {
      totals: 'auth2/admin/total/tax',
      households: 'auth2/admin/housetax/cnt',
      types: 'auth2/admin/assmnt',
    };
  return level === 'ulb'
    ? {
        totals: route`auth2/admin/totaltx/ulb/${id}`,
        households: route`auth2/admin/housetax/ulb/cnt/${id}`,
        types: route`auth2/admin/assmnt/ulb/${id}`,
      }
    : {
        totals: route`auth2/admin/totaltx/${id}`,
        households: route`auth2/admin/housetax/cnt/${id}`,
        types: route`auth2/admin/assmnt/${id}`,
      };
}
