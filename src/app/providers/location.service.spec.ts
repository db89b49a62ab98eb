import { TestBed } from '@angular/core/testing';
import { settle, tap, until } from '../../testing/server';
import { DevicePosition, Fix, NoFix } from './device/position';
import { LocationService } from './location.service';

describe('LocationService', () => {
  const ask = (fix: Fix | NoFix) => {
    const device = { platform: 'ios', fix: async () => fix };
    TestBed.configureTestingModule({ providers: [{ provide: DevicePosition, useValue: device }] });
    return TestBed.inject(LocationService).getLocationCoordinates({ off: 'Please turn it on' });
  };
  const shown = () => document.querySelector<HTMLIonToastElement>('ion-toast, ion-alert');

  it('tells where the device is', async () => {
    expect(await ask({ latitude: 16, longitude: 80, accuracy: 5 })).toEqual({ lat: 16, lng: 80 });
    await settle();
    expect(shown()).toBeNull();
  });

  it.each([
    ['off', 'Please turn it on'],
    ['missing', 'Location Alert! Error Fetching Location'],
    [{ latitude: 0, longitude: 0, accuracy: 9 }, 'Location Alert! Error Fetching Location'],
  ] as const)('says so when the position is %j', async (fix, text) => {
    expect(await ask(fix)).toBeUndefined();
    await until(() => expect(shown()?.message).toBe(text));
  });

  it('shows the way to the settings after a refusal', async () => {
    expect(await ask('denied')).toBeUndefined();
    const button = () => shown()?.querySelectorAll('button')[1];
    await until(() => expect(button()?.textContent).toBe('Open Settings'));
    await tap(button);
    await until(() => expect(shown()?.textContent).toContain('open the iOS Settings app'));
  });
});
