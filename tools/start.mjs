import { spawn } from 'node:child_process';
import { createServer } from 'node:net';
import { stripVTControlCharacters } from 'node:util';
import { NG } from './commands.mjs';
import { APP_PORT, SERVER_PORT } from './ports.mjs';

const isFree = (port) =>
  new Promise((resolve) => {
    const testServer = createServer();
    testServer.once('error', () => resolve(false));
    testServer.listen(port, () => testServer.close(() => resolve(true)));
  });
for (const port of [APP_PORT, SERVER_PORT]) {
  if (await isFree(port)) continue;
  const otherPort = APP_PORT + 500;
  const command =
    process.platform === 'win32'
      ? `$env:PORT=${otherPort}; npm start (in PowerShell)`
      : `PORT=${otherPort} npm start`;
  console.error(`Port ${port} is taken. Start at another one, such as ${otherPort}: ${command}`);
  process.exit(1);
}

const WATCH_OPTIONS = ['--watch-path=mock-server', '--watch-preserve-output'];

const children = [
  spawn(process.execPath, [...WATCH_OPTIONS, 'mock-server/server.ts', String(SERVER_PORT)], {
    stdio: 'inherit',
  }),
  spawn(process.execPath, [NG, 'serve', '--port', String(APP_PORT)], {
    stdio: ['ignore', 'pipe', 'inherit'],
  }),
];
const stopAll = (code) => {
  for (const child of children) child.kill();
  process.exit(code ?? 1);
};
for (const child of children) child.on('exit', stopAll);
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => stopAll(0));

children[1].stdout.on('data', (text) => {
  process.stdout.write(text);
  if (!stripVTControlCharacters(String(text)).includes(`localhost:${APP_PORT}`)) return;
  console.log(`
  Open http://localhost:${APP_PORT} and log in; the password is demo1234, the one-time code 1234,
  and the captcha is the sum in the picture. Their mobile numbers are 9000000011 to 9000000017.

    secretary     one ward secretariat
    engineer      the roads of a secretariat
    officer       several positions
    commissioner  a town with several secretariats
    state         the state's waste officer
    plant         a waste plant's operator
    newcomer      has to change the password first
`);
});
