import { TestBed } from '@angular/core/testing';
import { KeyValueStore } from './key-value-store';

it('goes on keeping when the system has ended the storage of the page', async () => {
  const store = TestBed.inject(KeyValueStore);
  await store.clear();
  await Promise.all([store.set('sent', 1), store.set('typed', 1)]);
  for (const [owner, does] of [
    [IDBFactory.prototype, 'open'],
    [IDBDatabase.prototype, 'transaction'],
  ] as const) {
    const lost = vi.spyOn(owner as IDBFactory, does as 'open').mockImplementation(() => {
      throw new DOMException('Connection to Indexed Database server lost', 'UnknownError');
    });
    onTestFinished(() => lost.mockRestore());
  }
  expect(await Promise.all([store.remove('sent'), store.set('typed', 2)])).toEqual([undefined, true]);
  vi.restoreAllMocks();
  // as the app finds it after a restart
  const again = TestBed.runInInjectionContext(() => new KeyValueStore());
  expect([await again.keys(), await again.get('typed')]).toEqual([['typed'], 2]);
});
