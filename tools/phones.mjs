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
const SETTINGS_FILE = 'phones.json';
const BUILD_FOLDER = 'dist/phones';
/** Without this file, an Android app with push notifications crashes at the start. */
const PUSH_KEY_FILE = 'android/app/google-services.json';
const ANDROID_MANIFEST = 'android/app/src/main/AndroidManifest.xml';
const IOS_CONFIG = 'ios/App/App/capacitor.config.json';
const IOS_PAGE = 'ios/App/App/public/index.html';
const IOS_APP_DELEGATE = 'ios/App/App/AppDelegate.swift';
const DISABLE_CACHE_LINE = 'URLCache.shared = URLCache(memoryCapacity: 0, diskCapacity: 0, directory: nil)';

const runTool = (command, ...args) =>
  execFileSync(process.execPath, [command, ...args], { stdio: 'inherit' });
const readJson = (file) => JSON.parse(readFileSync(file, 'utf8'));
const writeJson = (file, record) => writeFileSync(file, `${JSON.stringify(record, null, 2)}\n`);
const replaceInFile = (file, from, to) => writeFileSync(file, readFileSync(file, 'utf8').replace(from, to));

function exitWithMessage(message) {
  console.error(message);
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
  exitWithMessage('For which phones? npm run phones android, or ios, or both');

const settings = existsSync(SETTINGS_FILE) ? readJson(SETTINGS_FILE) : await askForServer();
const { define } = readJson('angular.json').projects.app.architect.build.options;
const unknownSetting = Object.keys(settings).find((it) => !(it in define));
if (unknownSetting)
  exitWithMessage(`${SETTINGS_FILE}: there is no ${unknownSetting}, only ${Object.keys(define).join(', ')}`);
if (!/^https:\/\/[^/\s]+$/.test(settings.SERVER_ORIGIN))
  exitWithMessage(`"${settings.SERVER_ORIGIN}" is no server's address: it looks like https://town.example`);
if (settings.PUSH_NOTICES && platforms.includes('android') && !existsSync(PUSH_KEY_FILE))
  exitWithMessage(`${SETTINGS_FILE}: PUSH_NOTICES needs ${PUSH_KEY_FILE}`);
writeJson(SETTINGS_FILE, settings);

const defineOptions = Object.entries(settings).map(
  ([name, value]) => `--define=${name}=${JSON.stringify(value)}`,
);
runTool(NG, 'build', '--configuration=production,phones', ...defineOptions);
copyFileSync(`${BUILD_FOLDER}/3rdpartylicenses.txt`, `${BUILD_FOLDER}/browser/3rdpartylicenses.txt`);
for (const platform of platforms) runTool(CAP, existsSync(platform) ? 'sync' : 'add', platform);
if (platforms.includes('ios')) {
  // Removes `errorPath`: on iPhones, it would restart the app whenever a page fails to load.
  writeJson(IOS_CONFIG, { ...readJson(IOS_CONFIG), server: undefined });
  // On iPhones, the page fills the whole screen.
  replaceInFile(IOS_PAGE, 'initial-scale=1', '$&, viewport-fit=cover');
  // Otherwise iPhones store the server's replies, and so Aadhaar numbers.
  replaceInFile(IOS_APP_DELEGATE, /(Bool \{\n)( *)(?=return true)/, `$1$2${DISABLE_CACHE_LINE}\n$2`);
}
// The app's data contains the login, so keep it out of backups.
if (platforms.includes('android'))
  replaceInFile(ANDROID_MANIFEST, 'allowBackup="true"', 'allowBackup="false"');
console.log(`\nBuilt for ${settings.SERVER_ORIGIN}. What the projects need besides: docs/phones.md`);
