/**
 * Measures how long a first visit takes on a cheap phone with a weak network, and what it downloads. Run it after `npm
 * run build`, while `npm start` runs:
 *
 * node tools/measure-first-visit.ts
 *
 * On a busy machine, `chrt -r 1` before the command gives it priority.
 */
import { readFileSync, readdirSync } from 'node:fs';
import { createSecureServer } from 'node:http2';
import type { AddressInfo } from 'node:net';
import { extname } from 'node:path';
import { text } from 'node:stream/consumers';
import { brotliCompressSync } from 'node:zlib';
import { chromium } from '@playwright/test';
import { measureCompressedSize, measureFirstVisit } from '../e2e/first-visit.ts';
import { createCertificate } from '../mock-server/certificate.ts';
import { findChromium } from './chromium.mjs';
import { SERVER_PORT } from './ports.mjs';

const APP_FOLDER = 'dist/app/browser';
const CONTENT_TYPES: Record<string, string> = {
  '.css': 'text/css',
  '.html': 'text/html',
  '.js': 'text/javascript',
  '.svg': 'image/svg+xml',
};
const WEAK_NETWORK = { latency: 150, downloadThroughput: 1.6e6 / 8, uploadThroughput: 0.8e6 / 8 };

const compressedFiles = new Map(
  readdirSync(APP_FOLDER, { recursive: true, encoding: 'utf8' })
    .filter((file) => extname(file) in CONTENT_TYPES)
    .map((file) => [`/${file}`, brotliCompressSync(readFileSync(`${APP_FOLDER}/${file}`))]),
);

const server = createSecureServer(await createCertificate(), async (request, response) => {
  const { method, url, headers } = request;
  if (url.startsWith('/apiv1/')) {
    const reply = await fetch(`http://localhost:${SERVER_PORT}${url}`, {
      method,
      headers: { 'x-access-token': String(headers['x-access-token']), 'content-type': 'application/json' },
      body: method === 'POST' ? await text(request) : undefined,
    });
    response.writeHead(reply.status, { 'content-type': 'application/json' });
    response.end(await reply.text());
  } else {
    const file = compressedFiles.has(url) ? url : '/index.html';
    response.writeHead(200, { 'content-type': CONTENT_TYPES[extname(file)], 'content-encoding': 'br' });
    response.end(compressedFiles.get(file)!);
  }
}).listen(0);

const browser = await chromium.launch({ executablePath: findChromium() });
for (const screen of ['login', 'dashboard'] as const) {
  const visits: Awaited<ReturnType<typeof measureFirstVisit>>[] = [];
  for (let i = 0; i < 5; i++) {
    const page = await browser.newPage({
      baseURL: `https://localhost:${(server.address() as AddressInfo).port}`,
      ignoreHTTPSErrors: true,
      viewport: { width: 360, height: 740 },
      serviceWorkers: 'block',
    });
    const phone = await page.context().newCDPSession(page);
    await phone.send('Emulation.setCPUThrottlingRate', { rate: 4 });
    visits.push(await measureFirstVisit(page, screen, WEAK_NETWORK));
    await page.close();
  }
  console.log(
    `The ${screen} stands after ${visits.map(({ ms }) => (ms / 1000).toFixed(2)).join(' ')} s.`,
    `It took ${visits[0].files.length} files, ${measureCompressedSize(APP_FOLDER, visits[0].files).toFixed(0)} kB.`,
  );
}
await browser.close();
server.close();
