// Runs the unit tests of some files, or all, in the browser that `npm test` takes: npm run unit -- src/app/ui/sums.spec.ts
import { spawnSync } from 'node:child_process';
import { findChromium } from './chromium.mjs';

const files = process.argv.slice(2).map((file) => `--include=${file}`);
const env = { ...process.env, CHROME_BIN: findChromium(), NG_CLI_ANALYTICS: 'false' };
process.exit(spawnSync('ng', ['test', ...files], { stdio: 'inherit', env }).status ?? 1);
