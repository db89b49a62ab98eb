import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { until } from '@testing/server';
import { Messages } from './api-service/messages';
import { DevicePosition, Fix, NoFix } from './device/position';
import { KeyValueStore } from './device/key-value-store';
import { Entry } from './entry';
import { Whereabouts } from './whereabouts';

describe('Whereabouts', () => {
  let device: Fix | NoFix;
  const at = (lat: number): Fix => ({ lat, lng: 80, accuracy: 5, time: 0 });
  const open = () =>
    TestBed.runInInjectionContext(() => {
      const typed = signal('');
      const here = new Whereabouts();
      const entry = new Entry(() => 'new bench', { typed, here });
      TestBed.tick();
      return { typed, here, entry };
    });

  beforeEach(async () => {
    TestBed.configureTestingModule({
      providers: [{ provide: DevicePosition, useValue: { fix: async () => device } }],
    });
    await TestBed.inject(KeyValueStore).clear();
  });

  it('stays that of the form when it comes back elsewhere, and begins anew with the next record', async () => {
    const store = TestBed.inject(KeyValueStore);
    device = at(16);
    const { typed, here, entry } = open();
    await until(() => expect(here.at()).toEqual(at(16)));
    expect(entry.unsaved()).toBe(false);
    typed.set('Bench');
    await until(async () => {
      TestBed.tick();
      expect(await store.keys()).toHaveLength(2);
    });

    device = at(17);
    const again = open();
    await until(() => expect(again.typed()).toBe('Bench'));
    expect(await again.here.settled()).toEqual(at(16));
    again.entry.close();
    again.entry.begin();
    await until(() => expect(again.here.at()).toEqual(at(17)));
  });

  it('is looked for once more when it is missing, and left out only if the user says so', async () => {
    const question = vi.spyOn(TestBed.inject(Messages), 'confirm');
    const toast = vi.spyOn(TestBed.inject(Messages), 'toast');
    device = 'missing';
    const { here } = open();
    await until(() => expect(toast).toHaveBeenCalled());
    question.mockResolvedValueOnce(false).mockResolvedValueOnce(true);
    expect(await here.settled()).toBeUndefined();
    expect(await here.settled()).toEqual({});
    device = at(16);
    expect(await here.settled()).toEqual(at(16));
    expect(question).toHaveBeenCalledTimes(2);
  });
});
