import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Subject, defer } from 'rxjs';
import type { MockInstance } from 'vitest';
import { environment } from '@environment';
import { until } from '@testing/server';
import { Messages } from '../messages';
import { DevicePosition, Fix, NoFixReason } from '../device/position';
import { KeyValueStore } from '../device/key-value-store';
import { DraftForm } from '../forms/draft-form';
import { LocationMode, FormLocation } from './form-location';

/** Returns a location `metres` north of `at(0)`. */
const at = (metres: number, accuracy = 5): Fix => ({
  lat: 16 + metres / 111_195,
  lng: 80,
  accuracy,
  time: 0,
});

describe('FormLocation', () => {
  let device: Fix | NoFixReason;
  let readings: Subject<Fix | NoFixReason>;
  let question: MockInstance<Messages['confirm']>;

  const walk = async (metres: number, accuracy?: number) => {
    device = at(metres, accuracy);
    readings.next(device);
    TestBed.tick();
  };
  const open = async (kind: LocationMode) => {
    const form = TestBed.runInInjectionContext(() => {
      const typed = signal('');
      const here = new FormLocation(kind);
      const restored = vi.spyOn(here, 'restore');
      return { typed, here, restored, draftForm: new DraftForm(() => 'new bench', { typed, here }) };
    });
    TestBed.tick();
    await until(() => expect(form.restored).toHaveBeenCalled());
    await form.restored.mock.results[0].value;
    if (kind === 'following') await until(() => expect(readings.observed).toBe(true));
    const enter = (text: string) =>
      until(() => {
        form.typed.set(text);
        TestBed.tick();
        expect(form.draftForm.hasUnsavedChanges()).toBe(true);
      });
    /** Saves the form. Returns the location that is sent, in metres north of the first test location. */
    const save = async () => {
      const place = await form.here.prepareToSend();
      return place && Math.round((place.lat! - 16) * 111_195);
    };
    /** Waits until the draft is stored. */
    const leave = () =>
      until(async () => {
        TestBed.tick();
        const store = TestBed.inject(KeyValueStore);
        const kept = await Promise.all((await store.keys()).map((key) => store.get(key)));
        expect(kept).toEqual(expect.arrayContaining([form.typed(), form.here.toDraft()]));
      });
    return { ...form, enter, save, leave };
  };

  beforeEach(async () => {
    environment.production = true;
    readings = new Subject();
    device = at(0);
    const getLocation = async () => device;
    const watchLocation = () => defer(() => readings);
    const position = {
      platform: 'android',
      getLocation,
      getNewLocation: getLocation,
      isAllowed: async () => true,
      watchLocation,
    };
    TestBed.configureTestingModule({ providers: [{ provide: DevicePosition, useValue: position }] });
    question = vi.spyOn(TestBed.inject(Messages), 'confirm').mockResolvedValue(undefined);
    await TestBed.inject(KeyValueStore).clear();
  });

  const rows: [
    what: string,
    prepare: (kind: LocationMode) => ReturnType<typeof open>,
    metres: Partial<Record<LocationMode, number>>,
  ][] = [
    [
      'the user walks on after opening the form',
      async (kind) => {
        const form = await open(kind);
        await form.enter('Bench');
        await walk(300);
        return form;
      },
      { following: 300, once: 0, sending: 300 },
    ],
    [
      'the user walks on after setToUserLocation()',
      async (kind) => {
        const form = await open(kind);
        await walk(300);
        await form.here.setToUserLocation();
        await walk(600);
        return form;
      },
      { following: 600, once: 300 },
    ],
    [
      'an accurate location follows an inaccurate one',
      async (kind) => {
        device = at(350, 400);
        const form = await open(kind);
        await walk(0, 8);
        return form;
      },
      { following: 0, once: 0 },
    ],
    [
      'an inaccurate location follows an accurate one',
      async (kind) => {
        const form = await open(kind);
        await walk(350, 400);
        return form;
      },
      { following: 0, once: 0 },
    ],
    [
      'an inaccurate location is far away',
      async (kind) => {
        const form = await open(kind);
        await walk(3000, 400);
        return form;
      },
      { following: 3000, once: 0 },
    ],
    [
      'the user walks on after a failed save',
      async (kind) => {
        const form = await open(kind);
        await form.enter('Bench');
        await walk(300);
        await form.save();
        await walk(9000);
        return form;
      },
      { following: 300, once: 0, sending: 300 },
    ],
    [
      'the form is changed a few steps away after a failed save',
      async (kind) => {
        const form = await open(kind);
        await form.enter('Bench');
        await form.save();
        await walk(14, 15);
        await form.enter('Green bench');
        return form;
      },
      { following: 14, once: 0, sending: 14 },
    ],
    [
      'the form is changed at a more accurate location after a failed save',
      async (kind) => {
        device = at(350, 400);
        const form = await open(kind);
        await form.enter('Bench');
        await form.save();
        await walk(0, 8);
        await form.enter('Green bench');
        return form;
      },
      { following: 0, once: 0, sending: 0 },
    ],
    [
      'the form is changed at a less accurate location after a failed save',
      async (kind) => {
        const form = await open(kind);
        await form.enter('Bench');
        await form.save();
        await walk(350, 400);
        await form.enter('Green bench');
        return form;
      },
      { following: 0, once: 0, sending: 0 },
    ],
    [
      'the user walks on after keepLocation()',
      async (kind) => {
        const form = await open(kind);
        await form.enter('Bench');
        form.here.keepLocation();
        await walk(9000);
        return form;
      },
      { following: 0, once: 0 },
    ],
    [
      'the draft is restored elsewhere',
      async (kind) => {
        const form = await open(kind);
        await form.enter('Bench');
        await walk(300);
        await form.leave();
        const before = readings;
        readings = new Subject();
        device = at(9000);
        before.error('closed');
        return open(kind);
      },
      { following: 300, once: 0 },
    ],
  ];
  const cases = rows.flatMap(([what, prepare, places]) =>
    Object.entries(places).map(([kind, metres]) => [metres, what, kind as LocationMode, prepare] as const),
  );

  it.each(cases)(
    'prepareToSend() returns the location where the user was %s m from the start when %s (mode: %s)',
    async (metres, _, kind, prepare) => {
      const form = await prepare(kind);
      expect(await form.save()).toBe(metres);
      expect(question).not.toHaveBeenCalled();
    },
  );

  it.each([
    ['restored draft', 'once', false],
    ['restored draft', 'following', false],
    ['form with a failed save', 'once', true],
    ['form with a failed save', 'following', true],
  ] as const)(
    'asks which location to save when the user changes a %s at another place (mode: %s)',
    async (_, kind, isSaved) => {
      const first = await open(kind);
      await first.enter('Bench');
      if (isSaved) await first.save();
      await first.leave();
      const form = isSaved ? first : await open(kind);
      await walk(60);
      await form.enter('Green bench');
      expect(await form.save()).toBe(kind === 'once' ? 0 : 60);
      expect(question).not.toHaveBeenCalled();

      await walk(1500);
      await form.enter('Old green bench');
      expect(await form.save()).toBeUndefined();
      question.mockResolvedValueOnce(false);
      expect(await form.save()).toBe(kind === 'once' ? 0 : 60);
      await form.enter('Old bench');
      question.mockResolvedValueOnce(true);
      expect(await form.save()).toBe(1500);
      expect(question.mock.lastCall?.[1]).toContain('1.');
      expect(await form.save()).toBe(1500);
    },
  );

  it('prepareToSend() returns a new location for the next record', async () => {
    const form = await open('once');
    await form.enter('Bench');
    await form.save();
    await walk(300);
    form.draftForm.close();
    form.draftForm.reset();
    await until(() => expect(form.here.location()).toEqual(at(300)));
    expect(await form.save()).toBe(300);
  });

  it('prepareToSend() returns {} when the user agrees to send no location', async () => {
    const toast = vi.spyOn(TestBed.inject(Messages), 'toast');
    device = 'missing';
    const { here } = await open('once');
    await until(() => expect(toast).toHaveBeenCalled());
    question.mockResolvedValueOnce(false).mockResolvedValueOnce(true);
    expect(await here.prepareToSend()).toBeUndefined();
    expect(await here.prepareToSend()).toEqual({});
    device = at(0);
    expect(await here.prepareToSend()).toEqual(at(0));
    expect(question).toHaveBeenCalledTimes(2);
  });
});
