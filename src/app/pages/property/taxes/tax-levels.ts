import { route } from '@app/providers/api-service/route';
import type { HouseholdTaxRow } from './taxes.records';

export type TaxLevel = 'svm' | 'ulb' | 'state';

/** What the tax screen shows for a secretariat, a town and the state. */
export const TAX_LEVELS: Record<
  TaxLevel,
  {
    title: string;
    /** area names for the heading, the smallest area first */
    areaNameKeys: readonly ('svm_nm' | 'ulb_nm')[];
    /** the list of smaller areas; a tap on one opens `level` */
    smallerAreas?: {
      heading: string;
      nameKey: 'svm_nm' | 'ulb_nm';
      idKey: keyof HouseholdTaxRow;
      level: TaxLevel;
    };
  }
> = {
  svm: { title: 'Sachivalayam Municipal Taxes', areaNameKeys: ['svm_nm', 'ulb_nm'] },
  ulb: {
    title: 'ULB Municipal Taxes',
    areaNameKeys: ['ulb_nm'],
    smallerAreas: { heading: 'Sachivalayam', nameKey: 'svm_nm', idKey: 'svm_id', level: 'svm' },
  },
  state: {
    title: 'State Municipal Taxes',
    areaNameKeys: [],
    smallerAreas: { heading: 'ULB', nameKey: 'ulb_nm', idKey: 'ulb_id', level: 'ulb' },
  },
};

/** Without `id`, returns the routes for the user's own area. */
export function taxRoutes(level: TaxLevel, id: string | undefined) {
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
