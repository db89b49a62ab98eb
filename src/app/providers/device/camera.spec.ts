import { TestBed } from '@angular/core/testing';
import { until } from '@testing/server';
import { Cancelled } from '../cancelled';
import { DeviceCamera } from './camera';

const SIZE = { width: 9, height: 9, quality: 60 };

it.each([
  ['ignores a second tap within 0.3 s', { after: [300], photo: false, opened: 1, become: ['waits', 'ends'] }],
  [
    'opens the camera for a second tap after the first photo has arrived',
    { after: [2500], photo: true, opened: 2, become: ['has its photo', 'waits'] },
  ],
  [
    'cancels the first request when no photo arrives within 3 s after a second tap',
    { after: [2500], photo: false, opened: 2, become: ['ends', 'waits'] },
  ],
  [
    'ignores a third tap while the second one waits for the camera',
    { after: [2500, 2500], photo: false, opened: 2, become: ['ends', 'waits', 'ends'] },
  ],
])('DeviceCamera.takePhoto() %s', async (_, { after, photo, opened, become }) => {
  vi.useFakeTimers({ toFake: ['Date', 'performance', 'setInterval', 'clearInterval'] });
  const inputs: HTMLInputElement[] = [];
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(function (this: HTMLInputElement) {
    inputs.push(this);
  });
  const device = TestBed.inject(DeviceCamera);
  const taps: string[] = [];
  const take = () => {
    const tap = taps.push('waits') - 1;
    device.takePhoto(SIZE).then(
      () => (taps[tap] = 'has its photo'),
      (error) => (taps[tap] = error instanceof Cancelled ? 'ends' : 'has its photo'),
    );
  };

  take();
  await until(() => expect(inputs).toHaveLength(1));
  for (const ms of after) {
    vi.advanceTimersByTime(ms);
    take();
    await Promise.resolve();
    expect(inputs).toHaveLength(1);
  }
  if (photo) {
    const transfer = new DataTransfer();
    transfer.items.add(new File(['no picture'], 'street.jpg', { type: 'image/jpeg' }));
    inputs[0].files = transfer.files;
    inputs[0].dispatchEvent(new Event('change'));
  } else vi.advanceTimersByTime(3000);
  await until(() => expect(taps).toEqual(become));
  await until(() => expect(inputs).toHaveLength(opened));
});
