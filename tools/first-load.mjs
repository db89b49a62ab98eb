// What a phone loads before the first screen, compressed. Fails above the bound.
import { readFileSync } from 'node:fs';
import { brotliCompressSync } from 'node:zlib';

const BOUND_KB = 190;
const folder = 'dist/app/browser';
const index = readFileSync(`${folder}/index.html`, 'utf8');
const files = new Set([...index.matchAll(/(?:src|href)="([^"]+\.(?:js|css))"/g)].map(([, file]) => file));
const bytes = [...files].reduce(
  (sum, file) => sum + brotliCompressSync(readFileSync(`${folder}/${file}`)).length,
  0,
);
const kB = bytes / 1000;
console.log(`First load: ${kB.toFixed(1)} kB compressed (at most ${BOUND_KB})`);
if (kB > BOUND_KB) process.exit(1);
