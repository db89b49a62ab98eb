import { TestBed } from '@angular/core/testing';
import { Capacitor } from '@capacitor/core';
import { DevicePush } from './push';

it('DevicePush.requestPermission() returns false in a build without push notifications', async () => {
  vi.spyOn(Capacitor, 'isPluginAvailable').mockReturnValue(true);
  const push = TestBed.inject(DevicePush);
  expect(await push.requestPermission()).toBe(false);
  await push.unregister();
});
