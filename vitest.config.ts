import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    // What passes only at the second try is marked in the report, to be mended.
    retry: 1,
    // As in the app, nobody is told of what has stopped.
    onUnhandledError: ({ name }) => name !== 'Stopped',
  },
});
