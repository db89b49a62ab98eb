import { readdirSync } from 'node:fs';
import type { WorkOption } from '@app/pages/start/dashboard/work-dashboard.records';
import type { RoleName } from './accounts.ts';
import type { Api, Call } from './api.ts';

/** What a file of features/ may export. */
interface Feature {
  /** its routes */
  default?: (api: Api) => unknown;
  menu?: MenuEntry[];
  cards?: Card[];
}

/** An entry of the side menu. */
export interface MenuEntry {
  name: string;
  address: string;
  /** the heading that it stands under */
  group?: string;
  icon?: string;
  /** who sees it, unless everyone does */
  for?: RoleName[];
}

/** A card of the dashboard, and whatever else travels with its option. */
export interface Card extends Omit<WorkOption, 'optn_nm' | 'hndlr_tx' | 'ov_url_tx' | 'ap_url_tx'> {
  department: number;
  /** cards of one group stand together */
  group: string;
  name: string;
  address: string;
  /** decides how the app draws it */
  key: string;
  /** who sees it, unless everyone does */
  for?: RoleName[];
  figures?: (call: FiguresCall) => object;
}

/** The path names the secretariat, `svm_id`; the body is the card's option. */
export interface FiguresCall extends Call<WorkOption> {
  /** Makes a number fit the secretariat, for figures that stand for no rows. */
  n: (of: number) => number;
}

const folder = new URL('features/', import.meta.url);
const files = readdirSync(folder).sort();

export const features = (): Promise<Feature[]> =>
  Promise.all(files.map((file) => import(new URL(file, folder).href)));

/** Those that the list names, in its order; the others stand where it has a '…'. */
export function inOrder<T>(list: string[], items: T[], nameOf: (item: T) => string | undefined): T[] {
  const place = (item: T) => {
    const i = list.indexOf(nameOf(item) ?? '');
    return i < 0 ? list.indexOf('…') : i;
  };
  return items.toSorted((a, b) => place(a) - place(b));
}
