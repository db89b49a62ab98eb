import { readFile } from 'node:fs/promises';
import { createSecureServer } from 'node:http2';
import { serve } from '@hono/node-server';
import type { HttpBindings } from '@hono/node-server';
import { serveStatic } from '@hono/node-server/serve-static';
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response';
import { Hono } from 'hono';
import type { Context } from 'hono';
import { Api } from './api.ts';
import { createCertificate } from './certificate.ts';
import { loadFeatures } from './feature.ts';
import { findUpload } from './photos.ts';
import { SATELLITE_COLOURS, drawTile } from './tiles.ts';

/**
 * A mock of the municipal server. It keeps what is posted until it stops.
 *
 *     node mock-server/server.ts [port] [folder] [h2]
 *
 * - `port`: default 4300; 0 takes any free port.
 * - `folder`: a built app to serve as well.
 * - `h2`: use HTTPS and HTTP/2.
 */
const [port = '4300', folder, protocol] = process.argv.slice(2);
const app = new Hono();
const api = new Api(app);

/** For tests: ways to lose a reply. If it has `begun`, browsers don't repeat the request. */
const LOST_REPLIES: Record<string, { isStored: boolean; hasBegun: boolean; staysOpen?: boolean }> = {
  lost: { isStored: false, hasBegun: false },
  'stored-then-lost': { isStored: true, hasBegun: true },
  'stored-then-cut': { isStored: true, hasBegun: false },
  /** The reply stops after its first byte, but the connection stays open. */
  'stored-then-silent': { isStored: true, hasBegun: true, staysOpen: true },
};

/** Browsers must not cache replies: offices share their computers. */
app.use('/apiv1/*', (c, next) => {
  c.header('Cache-Control', 'no-store');
  return next();
});

/**
 * For tests: the request header `x-reply` decides how the request is answered.
 *
 * - `lost` or another key of `LOST_REPLIES`: the reply is lost.
 * - `nameless`: all names and numbers in the reply (`…_nm`, `…_nu`) are `null`.
 * - Any other text is the reply itself.
 */
app.use('/apiv1/*', async (c, next) => {
  const reply = c.req.header('x-reply');
  if (!reply) return next();
  if (reply === 'nameless') {
    await next();
    const nameless = JSON.parse(await c.res.text(), (key, value) => (/_n[mu]$/.test(key) ? null : value));
    c.res = undefined;
    return (c.res = c.json(nameless));
  }
  if (!(reply in LOST_REPLIES)) return c.body(reply, 200, { 'Content-Type': 'application/json' });
  const { isStored, hasBegun, staysOpen = false } = LOST_REPLIES[reply];
  if (isStored) await next();
  const { incoming, outgoing } = c.env as HttpBindings;
  // Without a content type, browsers would hold back the start of the reply.
  const head = { 'Content-Type': 'application/json', 'Content-Length': 9 };
  if (hasBegun) outgoing.writeHead(200, head).write('{');
  if (!staysOpen) incoming.socket.destroySoon();
  c.res = undefined;
  return (c.res = RESPONSE_ALREADY_SENT);
});

for (const { default: routes } of await loadFeatures()) routes?.(api);

app.get('/tiles/:z/:x/:y', (c) => {
  const { z, x, y } = c.req.param();
  return c.body(drawTile(Number(z), Number(x), parseInt(y)), 200, { 'Content-Type': 'image/svg+xml' });
});

app.get('/tiles/satellite/:z/:x/:y', (c) => {
  const { z, x, y } = c.req.param();
  return c.body(drawTile(Number(z), Number(x), parseInt(y), SATELLITE_COLOURS), 200, {
    'Content-Type': 'image/svg+xml',
  });
});

/** Uploaded files must not run scripts on the app's own origin. */
app.get('/uploads/:name', (c) => {
  const photo = findUpload(c.req.param('name'));
  if (!photo) return c.notFound();
  return c.body(photo.bytes, 200, {
    'Content-Type': photo.type,
    'Content-Security-Policy': "script-src 'none'",
  });
});

app.all('/apiv1/*', (c) => c.json({ status: 404, message: `No such route: ${c.req.path}` }, 404));

if (folder) {
  const hasHash = (path: string) => /-[\w-]{8}\.(js|css)$/.test(path);
  const onFound = (path: string, c: Context) =>
    c.header('Cache-Control', hasHash(path) ? 'public, max-age=31536000, immutable' : 'no-cache');
  app.use(serveStatic({ root: folder, onFound }));
  app.get('*', (c) =>
    /\.\w+$/.test(c.req.path) ? c.notFound() : c.html(readFile(`${folder}/index.html`, 'utf8')),
  );
}

const http2 = protocol === 'h2' && {
  createServer: createSecureServer,
  serverOptions: { ...(await createCertificate()), allowHTTP1: true },
};
serve({ fetch: app.fetch, port: Number(port), ...http2 }, (at) =>
  console.log(`Mock server on port ${at.port}`),
);
