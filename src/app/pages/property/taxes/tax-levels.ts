import { route } from '@app/providers/api-service/route';
import type { HouseholdTaxRow } from './taxes.records';

export type Level = 'svm' | 'ulb' | 'state';

/** What the tax screen shows for a secretariat, a town and the state. */
export const LEVELS: Record<
  Level,
  {
    title: string;
    /** area names for the heading, the smallest area first */
    places: readonly ('svm_nm' | 'ulb_nm')[];
    /** the list of smaller areas; a tap on one opens the level `to` */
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

/** Without `id`, returns the routes for the user's own area. */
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
