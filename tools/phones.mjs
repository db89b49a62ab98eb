/**
 * Builds the app, and creates or updates the projects for Android and iPhones:
 *
 * npm run phones android ios
 *
 * Without `android` or `ios`, updates the projects that exist.
 */
import { execFileSync } from 'node:child_process';
import { copyFileSync, existsSync, readFileSync, writeFileSync } from 'node:fs';
import { createInterface } from 'node:readline/promises';
import { CAP, NG } from './commands.mjs';

const PLATFORMS = ['android', 'ios'];
const SETTINGS = 'phones.json';
const FOLDER = 'dist/phones';
/** Without this file, an Android app with push notifications crashes at the start. */
const PUSH_KEY = 'android/app/google-services.json';
const ANDROID_MANIFEST = 'android/app/src/main/AndroidManifest.xml';
const IOS_CONFIG = 'ios/App/App/capacitor.config.json';
const IOS_PAGE = 'ios/App/App/public/index.html';
const IOS_START = 'ios/App/App/AppDelegate.swift';
const WITHOUT_CACHE = 'URLCache.shared = URLCache(memoryCapacity: 0, diskCapacity: 0, directory: nil)';

const run = (command, ...args) => execFileSync(process.execPath, [command, ...args], { stdio: 'inherit' });
const read = (file) => JSON.parse(readFileSync(file, 'utf8'));
const write = (file, record) => writeFileSync(file, `${JSON.stringify(record, null, 2)}\n`);
const change = (file, from, to) => writeFileSync(file, readFileSync(file, 'utf8').replace(from, to));

function stop(why) {
  console.error(why);
  process.exit(1);
}

async function askForServer() {
  const terminal = createInterface(process.stdin, process.stdout);
  terminal.once('close', () => process.exit(1));
  const address = await terminal.question('Address of your server, such as https://town.example: ');
  terminal.removeAllListeners('close').close();
  return { SERVER_ORIGIN: address.trim().replace(/\/$/, '') };
}

const requested = process.argv.slice(2);
const platforms = requested.length ? requested : PLATFORMS.filter((it) => existsSync(it));
if (!platforms.length || platforms.some((it) => !PLATFORMS.includes(it)))
  stop('For which phones? npm run phones android, or ios, or both');

const settings = existsSync(SETTINGS) ? read(SETTINGS) : await askForServer();
const { define } = read('angular.json').projects.app.architect.build.options;
const unknown = Object.keys(settings).find((it) => !(it in define));
if (unknown) stop(`${SETTINGS}: there is no ${unknown}, only ${Object.keys(define).join(', ')}`);
if (!/^https:\/\/[^/\s]+$/.test(settings.SERVER_ORIGIN))
  stop(`"${settings.SERVER_ORIGIN}" is no server's address: it looks like https://town.example`);
if (settings.PUSH_NOTICES && platforms.includes('android') && !existsSync(PUSH_KEY))
  stop(`${SETTINGS}: PUSH_NOTICES needs ${PUSH_KEY}`);
write(SETTINGS, settings);

const defined = Object.entries(settings).map(([name, value]) => `--define=${name}=${JSON.stringify(value)}`);
run(NG, 'build', '--configuration=production,phones', ...defined);
copyFileSync(`${FOLDER}/3rdpartylicenses.txt`, `${FOLDER}/browser/3rdpartylicenses.txt`);
for (const platform of platforms) run(CAP, existsSync(platform) ? 'sync' : 'add', platform);
if (platforms.includes('ios')) {
  // Removes `errorPath`: on iPhones, it would restart the app whenever a page fails to load.
  write(IOS_CONFIG, { ...read(IOS_CONFIG), server: undefined });
  // On iPhones, the page fills the whole screen.
  change(IOS_PAGE, 'initial-scale=1', '$&, viewport-fit=cover');
  // Otherwise iPhones store the server's replies, and so Aadhaar numbers.
  change(IOS_START, /(Bool \{\n)( *)(?=return true)/, `$1$2${WITHOUT_CACHE}\n$2`);
}
// The app's data contains the login, so keep it out of backups.
if (platforms.includes('android')) change(ANDROID_MANIFEST, 'allowBackup="true"', 'allowBackup="false"');
console.log(`\nBuilt for ${settings.SERVER_ORIGIN}. What the projects need besides: docs/phones.md`);
