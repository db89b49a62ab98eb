import { TestBed } from '@angular/core/testing';
import { Capacitor } from '@capacitor/core';
import { DevicePush } from './push';

it('leaves the phone alone in a build that is not set up for notices', async () => {
  vi.spyOn(Capacitor, 'isPluginAvailable').mockReturnValue(true);
  const push = TestBed.inject(DevicePush);
  expect(await push.allowed()).toBe(false);
  await push.unregister();
});
