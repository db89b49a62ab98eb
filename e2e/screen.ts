import { readdirSync } from 'node:fs';
import type { AccountName } from './session.ts';

interface More {
  /** what is tapped to open it, one after the other, by its name or text: for modals and sheets */
  taps?: string[];
  /** what the screen before it hands over */
  record?: object;
}

/**
 * A screen, by address: who opens it ('-' is nobody), and a text that must be seen there, if possible one that
 * the server sends.
 */
export type Screen = [address: string, account: AccountName | '-', seen: string, more?: More];

/** Every screen; each file of screens/ lists those of a feature. Or those of some files, such as `potholes`. */
export async function allScreens(only: string[] = []): Promise<Screen[]> {
  const folder = new URL('screens/', import.meta.url);
  const files = readdirSync(folder).sort();
  const tables: { screens: Screen[] }[] = await Promise.all(
    files
      .filter((file) => !only.length || only.includes(file.slice(0, -3)))
      .map((file) => import(new URL(file, folder).href)),
  );
  return tables.flatMap(({ screens }) => screens);
}
