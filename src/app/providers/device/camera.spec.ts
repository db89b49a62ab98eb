import { TestBed } from '@angular/core/testing';
import { until } from '@testing/server';
import { Stopped } from '../stopped';
import { DeviceCamera } from './camera';

const SIZE = { width: 9, height: 9, quality: 60 };

/** What a second tap does while the phone is still asked for the first photo. */
it.each([
  { after: 300, photo: false, opened: 1, first: 'waits', second: 'ends' },
  { after: 2500, photo: true, opened: 2, first: 'has its photo', second: 'waits' },
  { after: 2500, photo: false, opened: 2, first: 'ends', second: 'waits' },
])('a second tap after $after ms, a photo comes: $photo', async ({ after, photo, opened, ...become }) => {
  vi.useFakeTimers({ toFake: ['Date', 'performance', 'setInterval', 'clearInterval'] });
  const inputs: HTMLInputElement[] = [];
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(function (this: HTMLInputElement) {
    inputs.push(this);
  });
  const device = TestBed.inject(DeviceCamera);
  const state = { first: 'waits', second: 'waits' };
  const take = (name: 'first' | 'second') =>
    device.take(SIZE).then(
      () => (state[name] = 'has its photo'),
      (error) => (state[name] = error instanceof Stopped ? 'ends' : 'has its photo'),
    );

  take('first');
  await until(() => expect(inputs).toHaveLength(1));
  vi.advanceTimersByTime(after);
  take('second');
  await Promise.resolve();
  expect(inputs).toHaveLength(1);
  if (photo) {
    const files = new DataTransfer();
    files.items.add(new File(['no picture'], 'street.jpg', { type: 'image/jpeg' }));
    inputs[0].files = files.files;
    inputs[0].dispatchEvent(new Event('change'));
  } else vi.advanceTimersByTime(3000);
  await until(() => expect(state).toEqual(become));
  await until(() => expect(inputs).toHaveLength(opened));
});
