// Runs all checks: types, style, the production build and all tests. With `--quick`, no end-to-end tests.
import { spawn } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import { findChromium } from './chromium.mjs';

const env = {
  ...process.env,
  CHROME_BIN: findChromium(),
  FORCE_COLOR: '0',
  // Milliseconds to wait for the app, which is slow while all checks run at once.
  E2E_PATIENCE: '30000',
};
const isQuick = process.argv.includes('--quick');
const results = 'test-results';
rmSync(results, { recursive: true, force: true });
mkdirSync(results);

/**
 * Runs a command and prints its output: at the end or, if `isLong`, at once, so that the user sees the progress.
 * Resolves to whether the command has succeeded.
 */
function step(name, command, isLong = false) {
  const start = Date.now();
  return new Promise((resolve) => {
    const chunks = [];
    const child = spawn(command, { shell: true, env });
    const take = (text) => (isLong ? process.stdout.write(text) : chunks.push(text));
    for (const stream of [child.stdout, child.stderr]) stream.on('data', take);
    child.on('exit', (code) => {
      // The code is null if the command was killed, for example because the memory was full.
      const isOk = code === 0;
      const seconds = ((Date.now() - start) / 1000).toFixed(0);
      console.log(`\n=== ${name}: ${isOk ? 'ok' : 'FAILED'} (${seconds} s)\n${Buffer.concat(chunks)}`);
      resolve(isOk);
    });
  });
}

/** A missing report counts as one failed test. */
function count(file, read) {
  return existsSync(file) ? read(JSON.parse(readFileSync(file, 'utf8'))) : { passed: 0, failed: 1 };
}

const unitReport = '.vitest/json/output.json';
rmSync(unitReport, { force: true });
const steps = await Promise.all([
  step('Style', 'prettier --check . && eslint .'),
  step('Types', 'npm run types'),
  step('Unit tests', 'ng test --reporters=default --reporters=json'),
  step('Build', 'npm run build').then(
    async (built) => built && (isQuick || (await step('End-to-end tests', 'playwright test', true))),
  ),
]);

const unit = count(unitReport, (it) => ({ passed: it.numPassedTests, failed: it.numFailedTests }));
const e2e = isQuick
  ? { passed: 0, failed: 0 }
  : count(`${results}/e2e.json`, ({ stats, errors }) => ({
      passed: stats.expected + stats.flaky,
      failed: stats.unexpected + errors.length,
      late: stats.flaky,
    }));
console.log(`\n${unit.passed + e2e.passed} passed, ${unit.failed + e2e.failed} failed`);
if (e2e.late) console.log(`${e2e.late} of them only at the second try (listed above as "flaky"): mend them.`);
process.exit(steps.every(Boolean) ? 0 : 1);
