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

function lacksPackages() {
  const there = installed();
  return Object.entries(packages(readFileSync('package-lock.json', 'utf8'))).some(
    ([path, { version, optional }]) =>
      path && !optional && (there?.[path]?.version !== version || !existsSync(path)),
  );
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
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.once(signal, wait);
  const [code] = await once(child, 'exit');
  if (code === 0 && !broken) return 'done';
  return broken === 'SIGINT' || (code > 0 && code < 128) ? 'undone' : 'killed';
}

async function installPackages(turn) {
  const before = installed() && readFileSync(INSTALLED);
  // A killed update leaves halves of packages, which npm takes for whole. Without the list, the next start begins anew.
  rmSync(INSTALLED, { force: true });
  // In an update, what is there stays: whatever runs meanwhile goes on.
  const way = before ? 'install --no-save' : 'ci';
  const end = await run(`npm ${way} --loglevel=error --no-audit --no-fund`, turn);
  if (before && end === 'undone') writeFileSync(INSTALLED, before);
  return end;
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

if (process.argv.includes('--browser') && !findChromium()) {
  if (!existsSync('/usr/bin/apt-get') || process.getuid?.() !== 0) {
    console.error('The tests need Chrome, Edge or Chromium: install one, or name its file in CHROME_PATH.');
    process.exit(1);
  }
  await provide('Chromium', () => !findChromium(), installChromium);
}
