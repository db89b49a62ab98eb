import type { MenuItem, UserRecord } from '@app/providers/api-service/session.records';
import { hasAnyRole } from './accounts.ts';
import { loadFeatures, sortByNames } from './feature.ts';

/** The order of headings and entries in the side menu. '…' stands for all others. */
const ENTRY_ORDER = [
  ...['Processing Plant(s)', 'Waste processing', 'Waste Management', 'Add New Plant'],
  ...['Home', 'Grievances', 'Selfie', 'My Field Visits', 'Monitoring', 'Collection', 'Roads'],
  ...['Your assigned tasks', 'Geo coded locations', 'Counts', 'Black Spots', 'Black Spot Counts'],
  ...['ZELT Door to Door Mapping', 'Potholes Dashboard', 'Roads and Assets'],
  ...['…', 'Services', 'Inspections', 'Profile', 'About'],
];

export async function createMenu(me: UserRecord): Promise<MenuItem[]> {
  const entries = (await loadFeatures())
    .flatMap(({ menu = [] }) => menu)
    .filter((entry) => hasAnyRole(me, entry.visibleTo));
  const items = sortByNames(ENTRY_ORDER, entries, ({ name }) => name).map(
    ({ name, address, group, icon }, i) => ({
      group,
      item: {
        mnu_itm_id: i + 1,
        mnu_itm_nm: name,
        mnu_itm_url_tx: address,
        mnu_itm_icn_tx: icon ?? 'ellipse',
      },
    }),
  );
  const groups = [...new Set(items.map(({ group }) => group))].flatMap((heading, i): MenuItem[] => {
    const children = items.filter(({ group }) => group === heading).map(({ item }) => item);
    return heading ? [{ prnt_mnu_itm_id: 1001 + i, prnt_mnu_itm_nm: heading, children }] : children;
  });
  return sortByNames(ENTRY_ORDER, groups, ({ mnu_itm_nm, prnt_mnu_itm_nm }) => mnu_itm_nm ?? prnt_mnu_itm_nm);
}
