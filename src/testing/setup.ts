import { clear } from 'idb-keyval';
import '@app/providers/overlay-parts';
import { environment } from '../environments/environment';

vi.setConfig({
  // A busy machine is slow, not wrong.
  testTimeout: 60_000,
  hookTimeout: 60_000,
  // The UI kit draws in frames: those go on while a test turns the clock.
  fakeTimers: {
    toFake: ['Date', 'setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'],
    shouldClearNativeTimers: true,
  },
});

beforeEach(async () => {
  localStorage.clear();
  sessionStorage.clear();
  await clear();
  // another login: late replies to an earlier test count for nothing
  sessionStorage.setItem('login', String(Math.random()));
});

/** Nothing of a test reaches the next one, not even a message that was still on its way. */
afterEach(async () => {
  vi.useRealTimers();
  environment.production = false;
  for (let frame = 0; frame < 3; frame++) {
    await new Promise(requestAnimationFrame);
    for (const overlay of document.querySelectorAll('ion-toast, ion-alert, ion-modal')) overlay.remove();
  }
});
