import { readdirSync } from 'node:fs';
import type { WorkOption } from '@app/pages/start/dashboard/work-dashboard.records';
import type { RoleName } from './accounts.ts';
import type { Api, Call } from './api.ts';

/** What a file in `features/` can export. */
interface Feature {
  /** registers the feature's routes */
  default?: (api: Api) => unknown;
  menu?: MenuEntry[];
  cards?: Card[];
}

export interface MenuEntry {
  name: string;
  address: string;
  /** heading above the entries of the same group */
  group?: string;
  icon?: string;
  /** the roles that see the entry. Default: all */
  visibleTo?: RoleName[];
}

/** A card on the dashboard. */
export interface Card extends Omit<WorkOption, 'optn_nm' | 'hndlr_tx' | 'ov_url_tx' | 'ap_url_tx'> {
  department: number;
  /** cards with the same group are shown together */
  group: string;
  name: string;
  address: string;
  /** tells the app how to draw the figures, see `option-cards.ts` */
  key: string;
  /** the roles that see the card. Default: all */
  visibleTo?: RoleName[];
  createFigures?: (call: FiguresCall) => object;
}

/** A request for the figures of a dashboard card. `body`: the card. `params['svm_id']`: the secretariat. */
export type FiguresCall = Call<WorkOption>;

const featureFolder = new URL('features/', import.meta.url);
const featureFiles = readdirSync(featureFolder).sort();

export const loadFeatures = (): Promise<Feature[]> =>
  Promise.all(featureFiles.map((file) => import(new URL(file, featureFolder).href)));

/** Sorts items in the order of their names in `list`. '…' stands for all others. */
export function sortByNames<T>(list: string[], items: T[], nameOf: (item: T) => string | undefined): T[] {
  const rank = (item: T) => {
    const i = list.indexOf(nameOf(item) ?? '');
    return i < 0 ? list.indexOf('…') : i;
  };
  return items.toSorted((a, b) => rank(a) - rank(b));
}
