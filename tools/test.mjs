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
const RESULTS_FOLDER = 'test-results';
rmSync(RESULTS_FOLDER, { recursive: true, force: true });
mkdirSync(RESULTS_FOLDER);

/**
 * Runs a command and prints its output: at the end or, if `isLong`, at once, so that the user sees the progress.
 * Resolves to whether the command has succeeded.
 */
function runStep(name, command, isLong = false) {
  const start = Date.now();
  return new Promise((resolve) => {
    const chunks = [];
    const child = spawn(command, { shell: true, env });
    const onOutput = (text) => (isLong ? process.stdout.write(text) : chunks.push(text));
    for (const stream of [child.stdout, child.stderr]) stream.on('data', onOutput);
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
function countTests(file, toCounts) {
  return existsSync(file) ? toCounts(JSON.parse(readFileSync(file, 'utf8'))) : { passed: 0, failed: 1 };
}

const unitReport = '.vitest/json/output.json';
rmSync(unitReport, { force: true });
const outcomes = await Promise.all([
  runStep('Style', 'prettier --check . && eslint .'),
  runStep('Types', 'npm run types'),
  runStep('Unit tests', 'ng test --reporters=default --reporters=json'),
  runStep('Build', 'npm run build').then(
    async (isBuilt) => isBuilt && (isQuick || (await runStep('End-to-end tests', 'playwright test', true))),
  ),
]);

const unitCounts = countTests(unitReport, (it) => ({ passed: it.numPassedTests, failed: it.numFailedTests }));
const e2eCounts = isQuick
  ? { passed: 0, failed: 0 }
  : countTests(`${RESULTS_FOLDER}/e2e.json`, ({ stats, errors }) => ({
      passed: stats.expected + stats.flaky,
      failed: stats.unexpected + errors.length,
      flaky: stats.flaky,
    }));
console.log(
  `\n${unitCounts.passed + e2eCounts.passed} passed, ${unitCounts.failed + e2eCounts.failed} failed`,
);
if (e2eCounts.flaky)
  console.log(`${e2eCounts.flaky} of them only at the second try (listed above as "flaky"): mend them.`);
process.exit(outcomes.every(Boolean) ? 0 : 1);
