// Runs the unit tests of some files, or all, in the browser that `npm test` takes: npm run unit -- src/app/ui/sums.spec.ts
// With `--watch` before the file it tests anew at each change; docs/, e2e/ and te.json are read only as it starts.
import { spawnSync } from 'node:child_process';
import { findChromium } from './chromium.mjs';
import { NG } from './commands.mjs';

const told = process.argv.slice(2).map((it) => (it.startsWith('--') ? it : `--include=${it}`));
const env = { ...process.env, CHROME_BIN: findChromium(), NG_CLI_ANALYTICS: 'false' };
process.exit(spawnSync(process.execPath, [NG, 'test', ...told], { stdio: 'inherit', env }).status ?? 1);
