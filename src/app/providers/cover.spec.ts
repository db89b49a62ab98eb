import { TestBed } from '@angular/core/testing';
import { expectNoRequests, requestOf, settle, until } from '@testing/server';
import { Ask } from './api-service/ask';
import { Cover } from './cover';
import { Entry } from './forms/entry';
import { Loaded } from './loaded';
import { Messages } from './messages';
import { Stopped } from './stopped';

const UNLOADED = 'Nothing was sent. The road could not be loaded. Try again.';

describe('Cover', () => {
  it.each<[how: string, roads: number[] | undefined, isRefused: boolean, isChosen: boolean, says?: string]>([
    ['comes late', [7], false, true],
    [
      'comes without the one that was chosen',
      [8],
      false,
      true,
      'Nothing was sent. The road could not be found. Choose again.',
    ],
    ['comes without any', [], false, false],
    ['does not come', undefined, false, false, UNLOADED],
    ['is refused where nothing was chosen', undefined, true, false],
    ['is refused', undefined, true, true, UNLOADED],
  ])('a form waits for a list that %s', async (_, roads, isRefused, isChosen, says) => {
    const toast = vi.spyOn(TestBed.inject(Messages), 'toast');
    const entry = TestBed.runInInjectionContext(() => new Entry(() => 'work', {}));
    const list = new Loaded<number[]>([]);
    list.again = async () => {
      list.answered.set(isRefused);
      list.take(roads);
    };
    const needed = { name: 'The road', list, its: () => list.value().includes(7), isChosen };
    expect(await TestBed.inject(Cover).settled(entry, needed)).toBe(!says);
    expect(toast.mock.lastCall?.[0]).toBe(says);
  });

  it('a form waits for a list that is on its way, and asks for it no second time', async () => {
    const list = new Loaded<number[]>([]);
    TestBed.inject(Ask).load(list, 'roads');
    const entry = TestBed.runInInjectionContext(() => new Entry(() => 'work', {}));
    const needed = { name: 'The road', list, its: () => list.value().includes(7), isChosen: true };
    const settled = TestBed.inject(Cover).settled(entry, needed);
    await settle();
    requestOf('roads').flush({ status: 200, data: [7] });
    expect(await settled).toBe(true);
    expectNoRequests();
  });

  it('a user who stops waiting ends the looks that run', async () => {
    const cover = TestBed.inject(Cover);
    const look = TestBed.inject(Ask).look();
    const waiting = cover.beforeSending(() => look.get('road'));
    const request = await until(() => requestOf('road'));
    cover.leave();
    await expect(waiting).rejects.toBeInstanceOf(Stopped);
    expect(request.signal.aborted).toBe(true);
  });
});
