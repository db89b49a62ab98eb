// After `ng build`: names the scripts by what they hold, so that a new version fetches only what has changed. Nearly
// all of them import the main file, which names every screen: they load it by `main.js`, a line that hands it on.
import { createHash } from 'node:crypto';
import { readFileSync, readdirSync, rmSync, writeFileSync } from 'node:fs';

const FOLDER = 'dist/app/browser';
const read = (file) => readFileSync(`${FOLDER}/${file}`, 'utf8');
const write = (file, text) => writeFileSync(`${FOLDER}/${file}`, text);
const hash = (type, form, text) => createHash(type).update(text).digest(form);

const files = readdirSync(FOLDER).filter((file) => /-[\w-]{8}\.js$/.test(file));
const main = files.find((file) => file.startsWith('main-'));
const named = new RegExp(files.map((file) => file.replace('.', '\\.')).join('|'), 'g');
const texts = files.map((file) => [file, read(file).replaceAll(`./${main}`, './main.js')]);

// The names in a text count, too. Some import one another in a circle, so theirs are found step by step.
let names = new Map(files.map((file) => [file, '']));
const rename = (text) => text.replace(named, (file) => names.get(file));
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
// The page begins with that line, too: a page that is still open would run two main files after a new version came.
// The link spares it the wait for the line.
const preload = `<link rel="modulepreload" href="${names.get(main)}">`;
// Styles and missing.js stand in the page itself: over a weak line it comes whole, or not at all.
const [link, styles] = /<link rel="stylesheet" href="(.*?)">/.exec(read('index.html'));
const missing = read('missing.js');
const own = `'sha256-${hash('sha256', 'base64', missing)}'`;
const page = read('index.html')
  .replace(`src="${main}"`, 'src="main.js"')
  .replace(link, () => `${preload}<style>${read(styles)}</style>`)
  .replace('<script src="missing.js">', () => `<script>${missing}`)
  .replace("script-src 'self'", `$& ${own}`);
write('index.html', page);

const kept = JSON.parse(rename(read('ngsw.json')));
kept.assetGroups[0].urls.push('/main.js');
kept.hashTable['/main.js'] = '';
for (const file of [styles, 'missing.js']) {
  rmSync(`${FOLDER}/${file}`);
  delete kept.hashTable[`/${file}`];
}
kept.assetGroups[0].urls = kept.assetGroups[0].urls.filter((url) => url in kept.hashTable);
for (const url of Object.keys(kept.hashTable))
  if (/\.(js|html)$/.test(url)) kept.hashTable[url] = hash('sha1', 'hex', read(url));
write('ngsw.json', JSON.stringify(kept, null, 2));
