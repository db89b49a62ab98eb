/**
 * Runs after `ng build`. Names each script by a hash of its content, so that browsers only download what has changed.
 * The other scripts import the main file through `main.js`, so that they keep their names when the main file changes.
 */
import { createHash } from 'node:crypto';
import { readFileSync, readdirSync, rmSync, writeFileSync } from 'node:fs';

const FOLDER = 'dist/app/browser';
const read = (file) => readFileSync(`${FOLDER}/${file}`, 'utf8');
const write = (file, text) => writeFileSync(`${FOLDER}/${file}`, text);
const hash = (type, encoding, text) => createHash(type).update(text).digest(encoding);

const files = readdirSync(FOLDER).filter((file) => /-[\w-]{8}\.js$/.test(file));
const main = files.find((file) => file.startsWith('main-'));
const fileNames = new RegExp(files.map((file) => file.replace('.', '\\.')).join('|'), 'g');
const texts = files.map((file) => [file, read(file).replaceAll(`./${main}`, './main.js')]);

// A script's name depends on the names of the scripts it imports, so compute all names several times.
let names = new Map(files.map((file) => [file, '']));
const rename = (text) => text.replace(fileNames, (file) => names.get(file));
for (let step = 0; step < 20; step++)
  names = new Map(
    texts.map(([file, text]) => [
      file,
      file.replace(/[\w-]{8}\.js$/, `${hash('sha256', 'base64url', rename(text)).slice(0, 8)}.js`),
    ]),
  );

for (const file of files) rmSync(`${FOLDER}/${file}`);
for (const [file, text] of texts) write(names.get(file), rename(text));

write('main.js', `export*from"./${names.get(main)}";`);
/**
 * Loads the main file early. It must be started through `main.js`: otherwise, a page that is still open after
 * a release could run two versions.
 */
const preload = `<link rel="modulepreload" href="${names.get(main)}">`;
// Put the styles and `missing.js` into the page: separate files might not arrive.
const [link, styles] = /<link rel="stylesheet" href="(.*?)">/.exec(read('index.html'));
const missing = read('missing.js');
const missingHash = `'sha256-${hash('sha256', 'base64', missing)}'`;
const page = read('index.html')
  .replace(`src="${main}"`, 'src="main.js"')
  .replace(link, () => `${preload}<style>${read(styles)}</style>`)
  .replace('<script src="missing.js">', () => `<script>${missing}`)
  .replace("script-src 'self'", `$& ${missingHash}`);
write('index.html', page);

const manifest = JSON.parse(rename(read('ngsw.json')));
manifest.assetGroups[0].urls.push('/main.js');
manifest.hashTable['/main.js'] = '';
for (const file of [styles, 'missing.js']) {
  rmSync(`${FOLDER}/${file}`);
  delete manifest.hashTable[`/${file}`];
}
manifest.assetGroups[0].urls = manifest.assetGroups[0].urls.filter((url) => url in manifest.hashTable);
for (const url of Object.keys(manifest.hashTable))
  if (/\.(js|html)$/.test(url)) manifest.hashTable[url] = hash('sha1', 'hex', read(url));
write('ngsw.json', JSON.stringify(manifest, null, 2));
