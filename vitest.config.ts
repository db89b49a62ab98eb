import { defineConfig } from 'vitest/config';
import { allScreens } from './e2e/screen.ts';

export default defineConfig({
  test: {
    provide: { tried: (await allScreens()).map(([address]) => address) },
    // What passes only at the second try is marked in the report, to be mended.
    retry: 1,
    // As in the app, nobody is told of what has stopped.
    onUnhandledError: ({ name }) => name !== 'Stopped',
  },
});
