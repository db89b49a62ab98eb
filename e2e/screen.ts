import { readdirSync } from 'node:fs';
import type { AccountName } from './session.ts';

interface ScreenOptions {
  /** what to tap after the screen has opened, such as `['Filter']` */
  taps?: string[];
  /** the record that the previous screen passes on */
  record?: object;
}

/** A screen to test: who opens it ('-': not logged in), and a text that must be visible. */
export type Screen = [
  address: string,
  account: AccountName | '-',
  expectedText: string,
  options?: ScreenOptions,
];

/** Returns the screens in `screens/`, or only those of some files, such as `potholes`. */
export async function loadScreens(names: string[] = []): Promise<Screen[]> {
  const folder = new URL('screens/', import.meta.url);
  const files = readdirSync(folder).sort();
  const tables: { screens: Screen[] }[] = await Promise.all(
    files
      .filter((file) => !names.length || names.includes(file.slice(0, -3)))
      .map((file) => import(new URL(file, folder).href)),
  );
  return tables.flatMap(({ screens }) => screens);
}
