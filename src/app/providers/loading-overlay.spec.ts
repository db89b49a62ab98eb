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
  it.each<
    [how: string, roads: number[] | undefined, isRefused: boolean, mustBeFound: boolean, says?: string]
  >([
    ['returns true when the list loads late', [7], false, true],
    [
      'returns false when the list lacks the selected road',
      [8],
      false,
      true,
      'Nothing was sent. The road could not be found. Choose again.',
    ],
    ['returns true when the list is empty and the road is optional', [], false, false],
    ['returns false when the list gets no reply', undefined, false, false, UNLOADED],
    ['returns true when the server refuses the list and the road is optional', undefined, true, false],
    ['returns false when the server refuses the list of a selected road', undefined, true, true, UNLOADED],
  ])('ensureLoaded() %s', async (_, roads, isRefused, mustBeFound, says) => {
    const toast = vi.spyOn(TestBed.inject(Messages), 'toast');
    const draftForm = TestBed.runInInjectionContext(() => new DraftForm(() => 'work', {}));
    const list = new Loadable<number[]>([]);
    list.reload = async () => {
      list.hasReply.set(isRefused);
      list.setData(roads);
    };
    const needed = { name: 'The road', list, findValue: () => list.value().includes(7), mustBeFound };
    expect(await TestBed.inject(LoadingOverlay).ensureLoaded(draftForm, needed)).toBe(!says);
    expect(toast.mock.lastCall?.[0]).toBe(says);
  });

  it('ensureLoaded() waits for a running request instead of sending another', async () => {
    const list = new Loadable<number[]>([]);
    TestBed.inject(Api).load(list, 'roads');
    const draftForm = TestBed.runInInjectionContext(() => new DraftForm(() => 'work', {}));
    const needed = { name: 'The road', list, findValue: () => list.value().includes(7), mustBeFound: true };
    const isReady = TestBed.inject(LoadingOverlay).ensureLoaded(draftForm, needed);
    await settle();
    requestOf('roads').flush({ status: 200, data: [7] });
    expect(await isReady).toBe(true);
    expectNoRequests();
  });

  it('stopWaiting() aborts running re-reads', async () => {
    const overlay = TestBed.inject(LoadingOverlay);
    const reader = TestBed.inject(Api).createFreshReader();
    const waiting = overlay.waitBeforeSending(() => reader.get('road'));
    const request = await until(() => requestOf('road'));
    overlay.stopWaiting();
    await expect(waiting).rejects.toBeInstanceOf(Cancelled);
    expect(request.signal.aborted).toBe(true);
  });
});
