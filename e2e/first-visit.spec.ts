import { expect, test } from '@playwright/test';
import { compressed, firstVisit } from './first-visit.ts';

/** New features leave these as they are. */
const BOUNDS = [
  { screen: 'login', files: 15, kB: 210 },
  { screen: 'dashboard', files: 45, kB: 270 },
] as const;

for (const { screen, files, kB } of BOUNDS) {
  test(`a first visit to the ${screen} fetches at most ${files} files and ${kB} kB`, async ({ page }) => {
    // slow enough that only what the screen waits for comes before it
    const slow = { latency: 150, downloadThroughput: -1, uploadThroughput: -1 };
    const visit = await firstVisit(page, screen, slow);
    const size = compressed(process.env['E2E_APP'] ?? 'dist/app/browser', visit.files);
    expect(visit.files.length).toBeLessThanOrEqual(files);
    expect(size).toBeLessThanOrEqual(kB);
  });
}
