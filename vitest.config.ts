import { globSync, readFileSync } from 'node:fs';
import { defineConfig } from 'vitest/config';
import { allScreens } from './e2e/screen.ts';
import { features } from './sandbox/feature.ts';

/** What docs/server.md tells servers. */
const [, listed] = readFileSync('docs/server.md', 'utf8').split('## Addresses of the screens');
const named = (await features()).flatMap(({ menu = [], cards = [] }) => [
  ...menu.map(({ address }) => [address]),
  ...cards.map(({ address, key }) => [address, key]),
]);

/** Texts have Telugu ones by their English words: who changes those in a source has to change the key, too. */
const sources = globSync('{src,sandbox}/**/*.{ts,html}', { exclude: ['**/*.spec.ts'] })
  .map((file) => readFileSync(file, 'utf8'))
  .join('\n')
  .replace(/\s+/g, ' ');
const isNamed = (text: string) =>
  new RegExp(`['"\`>}] ?${text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')} ?['"\`<{]`).test(sources);
const translated = Object.keys(JSON.parse(readFileSync('src/assets/i18n/te.json', 'utf8')));

export default defineConfig({
  test: {
    provide: {
      unnamed: translated.filter((text) => !isNamed(text)),
      tried: (await allScreens()).map(([address]) => address),
      listed: [...listed.matchAll(/`(\/[^`]+)`/g)].map(([, address]) => address),
      named,
    },
    // What passes only at the second try is marked in the report, to be mended.
    retry: 1,
    // As in the app, nobody is told of what has stopped.
    onUnhandledError: ({ name }) => name !== 'Stopped',
  },
});
