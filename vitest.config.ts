import { defineConfig } from 'vitest/config';

// What passes only at the second try is marked in the report, to be mended.
export default defineConfig({ test: { retry: 1 } });
