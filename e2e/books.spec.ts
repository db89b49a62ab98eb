import { execFile } from 'node:child_process';
import { promisify } from 'node:util';
import { expect, test } from '@playwright/test';

test('what the app says of some sendings agrees with what the server holds', async () => {
  const run = promisify(execFile)(process.execPath, ['tools/books.ts', '7', '9']);
  const { stdout } = await run.catch((failed: { stdout: string }) => failed);
  expect(stdout).toContain(': 0 of ');
});
