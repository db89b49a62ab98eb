import { globSync, readFileSync } from 'node:fs';
import { defineConfig } from 'vitest/config';
import { loadScreens } from './e2e/screen.ts';
import { loadFeatures } from './mock-server/feature.ts';

/** The section of docs/server.md that lists the addresses of all screens. */
const [, listed] = readFileSync('docs/server.md', 'utf8').split('## Addresses of the screens');
const named = (await loadFeatures()).flatMap(({ menu = [], cards = [] }) => [
  ...menu.map(({ address }) => [address]),
  ...cards.map(({ address, key }) => [address, key]),
]);

/**
 * The English text is the key of its Telugu translation. A test uses this to find keys whose text no longer occurs in
 * any source file.
 */
const sources = globSync('{src,mock-server}/**/*.{ts,html}', { exclude: ['**/*.spec.ts'] })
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
      tried: (await loadScreens()).map(([address]) => address),
      listed: [...listed.matchAll(/`(\/[^`]+)`/g)].map(([, address]) => address),
      named,
    },
    // The report marks tests that pass only on the second try.
    retry: 1,
    // The app ignores `Cancelled` as well: it only means that nobody waits for the result any more.
    onUnhandledError: ({ name }) => name !== 'Cancelled',
  },
});
