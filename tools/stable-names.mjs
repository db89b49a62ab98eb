/**
 * Runs after `ng build`. Names each script by a hash of its content, so that browsers only download what has changed.
 * The other scripts import the main file through `main.js`, so that they keep their names when the main file changes.
 */
import { createHash } from 'node:crypto';
import { readFileSync, readdirSync, rmSync, writeFileSync } from 'node:fs';

const APP_FOLDER = 'dist/app/browser';
const read = (file) => readFileSync(`${APP_FOLDER}/${file}`, 'utf8');
const write = (file, text) => writeFileSync(`${APP_FOLDER}/${file}`, text);
const hashOf = (type, encoding, text) => createHash(type).update(text).digest(encoding);

const files = readdirSync(APP_FOLDER).filter((file) => /-[\w-]{8}\.js$/.test(file));
const mainFile = files.find((file) => file.startsWith('main-'));
const fileNames = new RegExp(files.map((file) => file.replace('.', '\\.')).join('|'), 'g');
const textsByFile = files.map((file) => [file, read(file).replaceAll(`./${mainFile}`, './main.js')]);

// A script's name depends on the names of the scripts it imports, so compute all names several times.
let newNames = new Map(files.map((file) => [file, '']));
const replaceNames = (text) => text.replace(fileNames, (file) => newNames.get(file));
for (let step = 0; step < 20; step++)
  newNames = new Map(
    textsByFile.map(([file, text]) => [
      file,
      file.replace(/[\w-]{8}\.js$/, `${hashOf('sha256', 'base64url', replaceNames(text)).slice(0, 8)}.js`),
    ]),
  );

for (const file of files) rmSync(`${APP_FOLDER}/${file}`);
for (const [file, text] of textsByFile) write(newNames.get(file), replaceNames(text));

write('main.js', `export*from"./${newNames.get(mainFile)}";`);
/**
 * Loads the main file early. It must be started through `main.js`: otherwise, a page that is still open after
 * a release could run two versions.
 */
const preload = `<link rel="modulepreload" href="${newNames.get(mainFile)}">`;
// Put the styles and `missing.js` into the page: separate files might not arrive.
const [stylesheetLink, stylesheet] = /<link rel="stylesheet" href="(.*?)">/.exec(read('index.html'));
const missingScript = read('missing.js');
const missingHash = `'sha256-${hashOf('sha256', 'base64', missingScript)}'`;
const page = read('index.html')
  .replace(`src="${mainFile}"`, 'src="main.js"')
  .replace(stylesheetLink, () => `${preload}<style>${read(stylesheet)}</style>`)
  .replace('<script src="missing.js">', () => `<script>${missingScript}`)
  .replace("script-src 'self'", `$& ${missingHash}`);
write('index.html', page);

const manifest = JSON.parse(replaceNames(read('ngsw.json')));
manifest.assetGroups[0].urls.push('/main.js');
manifest.hashTable['/main.js'] = '';
for (const file of [stylesheet, 'missing.js']) {
  rmSync(`${APP_FOLDER}/${file}`);
  delete manifest.hashTable[`/${file}`];
}
manifest.assetGroups[0].urls = manifest.assetGroups[0].urls.filter((url) => url in manifest.hashTable);
for (const url of Object.keys(manifest.hashTable))
  if (/\.(js|html)$/.test(url)) manifest.hashTable[url] = hashOf('sha1', 'hex', read(url));
write('ngsw.json', JSON.stringify(manifest, null, 2));
