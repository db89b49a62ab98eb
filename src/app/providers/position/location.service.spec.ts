import { TestBed } from '@angular/core/testing';
import { settle, tap, until } from '@testing/server';
import { DevicePosition, Fix, NoFixReason } from '../device/position';
import { LocationService } from './location.service';

describe('LocationService', () => {
  const here: Fix = { lat: 16, lng: 80, accuracy: 5, time: 1_800_000_000_000 };
  const answers: (Fix | NoFixReason)[] = [];
  const device = { platform: 'ios', getLocation: async () => answers.shift() };
  const service = () => TestBed.inject(LocationService);
  const ask = (fix: Fix | NoFixReason) => {
    answers.push(fix);
    return service().getLocationCoordinates({ offText: 'Please turn it on' });
  };
  const shown = () => document.querySelector<HTMLIonToastElement>('ion-toast, ion-alert');

  beforeEach(() => {
    TestBed.configureTestingModule({ providers: [{ provide: DevicePosition, useValue: device }] });
  });

  it("getLocationCoordinates() returns the device's location", async () => {
    expect(await ask(here)).toEqual(here);
    await settle();
    expect(shown()).toBeNull();
  });

  it.each([
    ['off', 'Please turn it on'],
    ['missing', 'Location Alert! Error Fetching Location'],
  ] as const)('getLocationCoordinates() shows a toast when the location is %s', async (fix, text) => {
    expect(await ask(fix)).toBeUndefined();
    await until(() => expect(shown()?.message).toBe(text));
  });

  it('getLocationCoordinates() shows one alert for two calls when the location is denied', async () => {
    expect(await Promise.all([ask('denied'), ask('denied')])).toEqual([undefined, undefined]);
    const button = () => shown()?.querySelectorAll('button')[1];
    await until(() => expect(button()?.textContent).toBe('Open Settings'));
    expect(document.querySelectorAll('ion-alert').length).toBe(1);
    await tap(button);
    await until(() => expect(shown()?.textContent).toContain('open the iOS Settings app'));
  });
});
