import { TestBed } from '@angular/core/testing';
import { expectNoRequests, requestOf, settle, until } from '@testing/server';
import { Api } from './api-service/api';
import { LoadingOverlay } from './loading-overlay';
import { DraftForm } from './forms/draft-form';
import { Loadable } from './loadable';
import { Messages } from './messages';
import { Cancelled } from './cancelled';

const UNLOADED = 'Nothing was sent. The road could not be loaded. Try again.';

describe('LoadingOverlay', () => {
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
    const draftForm = TestBed.runInInjectionContext(() => new DraftForm(() => 'work', {}));
    const list = new Loadable<number[]>([]);
    list.reload = async () => {
      list.answered.set(isRefused);
      list.setData(roads);
    };
    const needed = { name: 'The road', list, its: () => list.value().includes(7), isChosen };
    expect(await TestBed.inject(LoadingOverlay).ensureLoaded(draftForm, needed)).toBe(!says);
    expect(toast.mock.lastCall?.[0]).toBe(says);
  });

  it('a form waits for a list that is on its way, and asks for it no second time', async () => {
    const list = new Loadable<number[]>([]);
    TestBed.inject(Api).load(list, 'roads');
    const draftForm = TestBed.runInInjectionContext(() => new DraftForm(() => 'work', {}));
    const needed = { name: 'The road', list, its: () => list.value().includes(7), isChosen: true };
    const isReady = TestBed.inject(LoadingOverlay).ensureLoaded(draftForm, needed);
    await settle();
    requestOf('roads').flush({ status: 200, data: [7] });
    expect(await isReady).toBe(true);
    expectNoRequests();
  });

  it('a user who stops waiting ends the re-reads that run', async () => {
    const overlay = TestBed.inject(LoadingOverlay);
    const reader = TestBed.inject(Api).freshReader();
    const waiting = overlay.beforeSending(() => reader.get('road'));
    const request = await until(() => requestOf('road'));
    overlay.stopWaiting();
    await expect(waiting).rejects.toBeInstanceOf(Cancelled);
    expect(request.signal.aborted).toBe(true);
  });
});
