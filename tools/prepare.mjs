// Installs what is missing before a start or a test. Runs on the machine's own Node.js, before
// anything else is there.
import { execSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { findChromium } from './chromium.mjs';

const run = (command) => execSync(command, { stdio: 'inherit' });
const packages = (file) => (existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')).packages : {});

const installed = packages('node_modules/.package-lock.json');
const missing = Object.entries(packages('package-lock.json')).some(
  ([path, { version, optional }]) => path && !optional && installed[path]?.version !== version,
);
if (missing) {
  console.log('Installing packages …');
  // What is there stays: whatever runs meanwhile goes on.
  const way = existsSync('node_modules') ? 'install --no-save' : 'ci';
  run(`npm ${way} --loglevel=error --no-audit --no-fund`);
}

if (process.argv.includes('--browser') && !findChromium()) {
  if (!existsSync('/usr/bin/apt-get') || process.getuid?.() !== 0) {
    console.error('The tests need Chrome, Edge or Chromium: install one, or name its file in CHROME_PATH.');
    process.exit(1);
  }
  console.log('Installing Chromium …');
  run('apt-get update -qq && apt-get install -y -qq chromium-headless-shell fonts-noto-core > /dev/null');
}
