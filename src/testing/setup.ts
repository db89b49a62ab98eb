import { clear } from 'idb-keyval';
import '@app/providers/overlay-parts';
import { environment } from '../environments/environment';

vi.setConfig({
  // A minute, because some machines are slow.
  testTimeout: 60_000,
  hookTimeout: 60_000,
  // The UI kit needs the real `requestAnimationFrame`.
  fakeTimers: {
    toFake: ['Date', 'setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'],
    shouldClearNativeTimers: true,
  },
});

beforeEach(async () => {
  localStorage.clear();
  sessionStorage.clear();
  await clear();
  // Simulate a new login, so that the app ignores late replies to the previous test.
  sessionStorage.setItem('login', String(Math.random()));
});

/** Removes messages and modals that the test has left open, and those that appear a moment later. */
afterEach(async () => {
  vi.useRealTimers();
  environment.production = false;
  for (let frame = 0; frame < 3; frame++) {
    await new Promise(requestAnimationFrame);
    for (const overlay of document.querySelectorAll('ion-toast, ion-alert, ion-modal')) overlay.remove();
  }
});
