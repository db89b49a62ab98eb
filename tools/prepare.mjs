/**
 * Installs missing packages before `npm start` and `npm test`, and a browser for the tests. Has to run on Node.js 20
 * and without any package, because none might be installed yet.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:net';
import { setTimeout } from 'node:timers/promises';
import { findChromium } from './chromium.mjs';

const parsePackages = (text) => JSON.parse(text).packages;

/** npm writes this list of packages at the end of an installation. */
const INSTALLED_LIST = 'node_modules/.package-lock.json';

function readInstalledPackages() {
  try {
    return parsePackages(readFileSync(INSTALLED_LIST, 'utf8'));
  } catch {
    return undefined;
  }
}

const requiredPackages = () =>
  Object.entries(parsePackages(readFileSync('package-lock.json', 'utf8'))).filter(([path]) => path);

/** Whether this machine needs a package. Optional packages are native code, each for one platform. */
const isNeeded = ({ optional, os, cpu, libc }) =>
  !optional || (os?.includes(process.platform) && cpu?.includes(process.arch) && !libc?.includes('musl'));

function lacksPackages() {
  const installedPackages = readInstalledPackages();
  return requiredPackages().some(
    ([path, it]) => isNeeded(it) && (installedPackages?.[path]?.version !== it.version || !existsSync(path)),
  );
}

/** Whether the packages on disk match npm's list. They don't after a cancelled `npm install`. */
function isIntact(installedPackages) {
  const versionAt = (path) => {
    try {
      return JSON.parse(readFileSync(`${path}/package.json`, 'utf8')).version;
    } catch {
      return undefined;
    }
  };
  return requiredPackages().every(([path]) => versionAt(path) === installedPackages[path]?.version);
}

/**
 * An installation occupies this port, so that a second one has to wait. The system frees the port even if the
 * installation is killed. A lock file would stay behind.
 */
const LOCK_PORT = 4199;

async function takeLock() {
  for (let tries = 0; ; tries++) {
    const lock = createServer().listen(LOCK_PORT, '127.0.0.1');
    const error = await new Promise((resolve) => lock.once('listening', resolve).once('error', resolve));
    // On some machines, no program can use this port. Then install without a lock.
    if (error?.code !== 'EADDRINUSE') return lock;
    if (!tries) console.log(`Waiting for another installation to end: port ${LOCK_PORT} is taken …`);
    await setTimeout(500);
  }
}

/** Resolves to 'done', 'undone' (failed, but cleaned up) or 'killed' (may have left incomplete files). */
async function run(command, lock) {
  // Pass the lock on to the command, which may still be running after this script was killed.
  const fd = lock._handle?.fd;
  const child = spawn(command, { stdio: [0, 1, 2, fd >= 0 ? fd : 'ignore'], shell: true });
  let stopSignal;
  const onSignal = (signal) => {
    stopSignal = signal;
    console.log('\nClearing away … (Ctrl-C again ends at once)');
  };
  const signals = ['SIGINT', 'SIGTERM', 'SIGHUP'];
  for (const signal of signals) process.once(signal, onSignal);
  const [code] = await once(child, 'exit');
  for (const signal of signals) process.off(signal, onSignal);
  if (code === 0 && !stopSignal) return 'done';
  return stopSignal === 'SIGINT' || (code > 0 && code < 128) ? 'undone' : 'killed';
}

const QUIET_OPTIONS = '--loglevel=error --no-audit --no-fund';
/** Runs npm 11, for machines whose own npm leaves packages out. */
const NPM_11 = `npm exec --yes ${QUIET_OPTIONS} --package=npm@11 -- npm`;

async function installPackages(lock, npm = 'npm') {
  const installedPackages = readInstalledPackages();
  const intactList = installedPackages && isIntact(installedPackages) && readFileSync(INSTALLED_LIST);
  // If this installation is killed, the next start must install everything again.
  rmSync(INSTALLED_LIST, { force: true });
  // `npm ci` deletes `node_modules` first, which would break a running `npm start`.
  const subcommand = intactList ? 'install --no-save' : 'ci';
  const outcome = await run(`${npm} ${subcommand} --include=dev --include=optional ${QUIET_OPTIONS}`, lock);
  if (intactList && outcome === 'undone') writeFileSync(INSTALLED_LIST, intactList);
  return outcome === 'done' && npm !== NPM_11 && lacksPackages() ? installPackages(lock, NPM_11) : outcome;
}

const installChromium = (lock) =>
  run(
    'apt-get update -qq && apt-get install -y -qq chromium-headless-shell fonts-noto-core > /dev/null',
    lock,
  );

async function installIfMissing(name, isMissing, install) {
  if (!isMissing()) return;
  const lock = await takeLock();
  if (isMissing()) {
    console.log(`Installing ${name} …`);
    if ((await install(lock)) !== 'done') process.exit(1);
  }
  lock.close();
}

await installIfMissing('packages', lacksPackages, installPackages);
if (lacksPackages())
  console.error('npm has left packages out. If it fails now, install the newest Node.js from nodejs.org.');

if (process.argv.includes('--browser') && !findChromium()) {
  if (!existsSync('/usr/bin/apt-get') || process.getuid?.() !== 0) {
    console.error('The tests need Chrome, Edge or Chromium: install one, or name its file in CHROME_PATH.');
    process.exit(1);
  }
  await installIfMissing('Chromium', () => !findChromium(), installChromium);
}
