/**
 * Runs the unit tests of the given files, or all unit tests:
 *
 * npm run unit -- src/app/ui/sums.spec.ts
 *
 * With `--watch` before the file name, the tests run again after each change, except in docs/, e2e/ and te.json.
 */
import { spawnSync } from 'node:child_process';
import { findChromium } from './chromium.mjs';
import { NG } from './commands.mjs';

const args = process.argv.slice(2).map((it) => (it.startsWith('--') ? it : `--include=${it}`));
// Without type checks, one file takes half the time. `npm run types` and the build check the types.
const env = { ...process.env, CHROME_BIN: findChromium(), NG_BUILD_TYPE_CHECK: '0' };
process.exit(spawnSync(process.execPath, [NG, 'test', ...args], { stdio: 'inherit', env }).status ?? 1);
