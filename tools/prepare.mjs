// Installs what is missing before a start or a test. Runs on the machine's own Node.js, before
// anything else is there.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:net';
import { setTimeout } from 'node:timers/promises';
import { findChromium } from './chromium.mjs';

const packages = (text) => JSON.parse(text).packages;

/** What npm lists as installed, once it is done. */
const INSTALLED = 'node_modules/.package-lock.json';

function installed() {
  try {
    return packages(readFileSync(INSTALLED, 'utf8'));
  } catch {
    return undefined; // not there, or cut off
  }
}

const wanted = () =>
  Object.entries(packages(readFileSync('package-lock.json', 'utf8'))).filter(([path]) => path);

/** Native parts are optional, each for one kind of machine. An old Node.js makes npm leave them out without a word. */
const isNeeded = ({ optional, os, cpu, libc }) =>
  !optional || (os?.includes(process.platform) && cpu?.includes(process.arch) && !libc?.includes('musl'));

function lacksPackages() {
  const there = installed();
  return wanted().some(
    ([path, it]) => isNeeded(it) && (there?.[path]?.version !== it.version || !existsSync(path)),
  );
}

/** An `npm install` by hand that was broken off leaves its old list beside halves of new packages. */
function isWhole(listed) {
  const versionAt = (path) => {
    try {
      return JSON.parse(readFileSync(`${path}/package.json`, 'utf8')).version;
    } catch {
      return undefined;
    }
  };
  return wanted().every(([path]) => versionAt(path) === listed[path]?.version);
}

/** A start and a test may begin together: whoever holds this port installs. It is free again however that ends. */
const TURN = 4199;

async function takeTurn() {
  for (let waits = 0; ; waits++) {
    const turn = createServer().listen(TURN, '127.0.0.1');
    const error = await new Promise((tell) => turn.once('listening', tell).once('error', tell));
    // Some machines give this port to nobody.
    if (error?.code !== 'EADDRINUSE') return turn;
    if (!waits) console.log(`Waiting for another installation to end: port ${TURN} is taken …`);
    await setTimeout(500);
  }
}

/** How the command has ended: "done", "undone" if it has cleared away by itself, or "killed". It has said why. */
async function run(command, turn) {
  // The command holds the port, too: it may outlive this process. On Windows it can't.
  const fd = turn._handle?.fd;
  const child = spawn(command, { stdio: [0, 1, 2, fd >= 0 ? fd : 'ignore'], shell: true });
  let broken;
  const wait = (signal) => {
    broken = signal;
    console.log('\nClearing away … (Ctrl-C again ends at once)');
  };
  const signals = ['SIGINT', 'SIGTERM', 'SIGHUP'];
  for (const signal of signals) process.once(signal, wait);
  const [code] = await once(child, 'exit');
  for (const signal of signals) process.off(signal, wait);
  if (code === 0 && !broken) return 'done';
  return broken === 'SIGINT' || (code > 0 && code < 128) ? 'undone' : 'killed';
}

const QUIETLY = '--loglevel=error --no-audit --no-fund';
/**
 * An npm that runs on the project's own Node.js, once that is there. On Windows the machine's own never does, and that
 * of the first Node.js 20 leaves all native parts out.
 */
const NEW_NPM = `npm exec --yes ${QUIETLY} --package=npm@11 -- npm`;

async function installPackages(turn, npm = 'npm') {
  const listed = installed();
  const before = listed && isWhole(listed) && readFileSync(INSTALLED);
  // A killed update leaves halves of packages, which npm takes for whole. Without the list, the next start begins anew.
  rmSync(INSTALLED, { force: true });
  // In an update, what is there stays: whatever runs meanwhile goes on.
  const way = before ? 'install --no-save' : 'ci';
  const end = await run(`${npm} ${way} --include=dev --include=optional ${QUIETLY}`, turn);
  if (before && end === 'undone') writeFileSync(INSTALLED, before);
  // What the machine's Node.js was too old for comes with the one that has just been installed.
  return end === 'done' && npm !== NEW_NPM && lacksPackages() ? installPackages(turn, NEW_NPM) : end;
}

const installChromium = (turn) =>
  run(
    'apt-get update -qq && apt-get install -y -qq chromium-headless-shell fonts-noto-core > /dev/null',
    turn,
  );

async function provide(what, isMissing, install) {
  if (!isMissing()) return;
  const turn = await takeTurn();
  if (isMissing()) {
    console.log(`Installing ${what} …`);
    if ((await install(turn)) !== 'done') process.exit(1);
  }
  turn.close();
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
