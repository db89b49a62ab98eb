/**
 * Installs missing packages before `npm start` and `npm test`, and a browser for the tests. This script must not import
 * any package, because none might be installed yet. It runs on the machine's own Node.js, not on the project's.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:net';
import { setTimeout } from 'node:timers/promises';
import { findChromium } from './chromium.mjs';

const packages = (text) => JSON.parse(text).packages;

/** The list of installed packages. npm writes it at the end of an installation. */
const INSTALLED = 'node_modules/.package-lock.json';

function installed() {
  try {
    return packages(readFileSync(INSTALLED, 'utf8'));
  } catch {
    return undefined; // the file is missing or incomplete
  }
}

const required = () =>
  Object.entries(packages(readFileSync('package-lock.json', 'utf8'))).filter(([path]) => path);

/**
 * Whether this machine needs a package. Optional packages contain native code: only those for this platform are needed.
 * They are checked here because npm reports no error if it leaves them out, for example if Node.js is too old.
 */
const isNeeded = ({ optional, os, cpu, libc }) =>
  !optional || (os?.includes(process.platform) && cpu?.includes(process.arch) && !libc?.includes('musl'));

function lacksPackages() {
  const found = installed();
  return required().some(
    ([path, it]) => isNeeded(it) && (found?.[path]?.version !== it.version || !existsSync(path)),
  );
}

/**
 * Whether the packages on disk match npm's list. They don't if somebody has run `npm install` and cancelled it: the old
 * list remains, but some packages are new or incomplete.
 */
function isIntact(listed) {
  const versionAt = (path) => {
    try {
      return JSON.parse(readFileSync(`${path}/package.json`, 'utf8')).version;
    } catch {
      return undefined;
    }
  };
  return required().every(([path]) => versionAt(path) === listed[path]?.version);
}

/**
 * An open port that serves as a lock: if `npm start` and `npm test` begin at the same time, only one of them installs.
 * The system closes the port even if the process is killed.
 */
const LOCK_PORT = 4199;

async function takeLock() {
  for (let tries = 0; ; tries++) {
    const lock = createServer().listen(LOCK_PORT, '127.0.0.1');
    const error = await new Promise((resolve) => lock.once('listening', resolve).once('error', resolve));
    // On some machines this port can't be opened at all. Then the installation runs without a lock.
    if (error?.code !== 'EADDRINUSE') return lock;
    if (!tries) console.log(`Waiting for another installation to end: port ${LOCK_PORT} is taken …`);
    await setTimeout(500);
  }
}

/**
 * Runs a command. Resolves to 'done' if it succeeds, to 'undone' if it fails and cleans up, and to 'killed' if it might
 * have left incomplete files.
 */
async function run(command, lock) {
  // If this script is killed, the command may still be installing. So it also holds the lock, except on Windows.
  const fd = lock._handle?.fd;
  const child = spawn(command, { stdio: [0, 1, 2, fd >= 0 ? fd : 'ignore'], shell: true });
  let stoppedBy;
  const onSignal = (signal) => {
    stoppedBy = signal;
    console.log('\nClearing away … (Ctrl-C again ends at once)');
  };
  const signals = ['SIGINT', 'SIGTERM', 'SIGHUP'];
  for (const signal of signals) process.once(signal, onSignal);
  const [code] = await once(child, 'exit');
  for (const signal of signals) process.off(signal, onSignal);
  if (code === 0 && !stoppedBy) return 'done';
  return stoppedBy === 'SIGINT' || (code > 0 && code < 128) ? 'undone' : 'killed';
}

const QUIETLY = '--loglevel=error --no-audit --no-fund';
/**
 * Runs npm 11, in case the machine's npm has left packages out. That happens with the npm of the first Node.js 20
 * releases, and on Windows, where the machine's npm doesn't run on the newer Node.js that the project installs.
 */
const NEW_NPM = `npm exec --yes ${QUIETLY} --package=npm@11 -- npm`;

async function installPackages(lock, npm = 'npm') {
  const listed = installed();
  const before = listed && isIntact(listed) && readFileSync(INSTALLED);
  // Delete npm's list of installed packages. If this run is killed, the next start then installs all of them again.
  rmSync(INSTALLED, { force: true });
  // `npm ci` deletes `node_modules` first, which would break a running start or test. So an update uses `npm install`.
  const subcommand = before ? 'install --no-save' : 'ci';
  const outcome = await run(`${npm} ${subcommand} --include=dev --include=optional ${QUIETLY}`, lock);
  if (before && outcome === 'undone') writeFileSync(INSTALLED, before);
  // The npm of an old Node.js leaves packages out. If any are missing, install them with a newer npm.
  return outcome === 'done' && npm !== NEW_NPM && lacksPackages() ? installPackages(lock, NEW_NPM) : outcome;
}

const installChromium = (lock) =>
  run(
    'apt-get update -qq && apt-get install -y -qq chromium-headless-shell fonts-noto-core > /dev/null',
    lock,
  );

async function provide(what, isMissing, install) {
  if (!isMissing()) return;
  const lock = await takeLock();
  if (isMissing()) {
    console.log(`Installing ${what} …`);
    if ((await install(lock)) !== 'done') process.exit(1);
  }
  lock.close();
}

await provide('packages', lacksPackages, installPackages);
if (lacksPackages())
  console.error('npm has left packages out. If it fails now, install the newest Node.js from nodejs.org.');

if (process.argv.includes('--browser') && !findChromium()) {
  if (!existsSync('/usr/bin/apt-get') || process.getuid?.() !== 0) {
    console.error('The tests need Chrome, Edge or Chromium: install one, or name its file in CHROME_PATH.');
    process.exit(1);
  }
  await provide('Chromium', () => !findChromium(), installChromium);
}
