// Installs what is missing before a start or a test. Runs on the machine's own Node.js, before
// anything else is there.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, readFileSync } from 'node:fs';
import { createServer } from 'node:net';
import { setTimeout } from 'node:timers/promises';
import { findChromium } from './chromium.mjs';

/** npm writes it last. */
const INSTALLED = 'node_modules/.package-lock.json';
const packages = (file) => (existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')).packages : {});

function lacksPackages() {
  const installed = packages(INSTALLED);
  return Object.entries(packages('package-lock.json')).some(
    ([path, { version, optional }]) =>
      path && !optional && (installed[path]?.version !== version || !existsSync(path)),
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
    if (!waits) console.log(`Waiting for another installation, which holds port ${TURN} …`);
    await setTimeout(500);
  }
}

/** Ends with the command if that fails: it has said why. */
async function run(command, turn) {
  // The command holds the port, too: it may outlive this process. On Windows it can't.
  const fd = turn._handle?.fd;
  const child = spawn(command, { stdio: [0, 1, 2, fd >= 0 ? fd : 'ignore'], shell: true });
  let isBrokenOff = false;
  const wait = () => {
    isBrokenOff = true;
    console.log('\nClearing away … (Ctrl-C again ends at once)');
  };
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.once(signal, wait);
  const [code] = await once(child, 'exit');
  if (code !== 0 || isBrokenOff) process.exit(code || 1);
}

async function install(what, isMissing, command) {
  if (!isMissing()) return;
  const turn = await takeTurn();
  if (isMissing()) {
    console.log(`Installing ${what} …`);
    await run(command(), turn);
  }
  turn.close();
}

await install('packages', lacksPackages, () => {
  // What is there stays: whatever runs meanwhile goes on.
  const way = existsSync(INSTALLED) ? 'install --no-save' : 'ci';
  return `npm ${way} --loglevel=error --no-audit --no-fund`;
});

if (process.argv.includes('--browser') && !findChromium()) {
  if (!existsSync('/usr/bin/apt-get') || process.getuid?.() !== 0) {
    console.error('The tests need Chrome, Edge or Chromium: install one, or name its file in CHROME_PATH.');
    process.exit(1);
  }
  await install(
    'Chromium',
    () => !findChromium(),
    () => 'apt-get update -qq && apt-get install -y -qq chromium-headless-shell fonts-noto-core > /dev/null',
  );
}
