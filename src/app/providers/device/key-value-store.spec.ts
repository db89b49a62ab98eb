import { TestBed } from '@angular/core/testing';
import { blockStorage } from '@testing/block-storage';
import { until } from '@testing/server';
import { KeyValueStore } from './key-value-store';

it('KeyValueStore reconnects when the phone has closed the connection to its storage', async () => {
  const store = TestBed.inject(KeyValueStore);
  await store.clear();
  await Promise.all([store.set('sent', 1), store.set('typed', 1)]);
  for (const [owner, method] of [
    [IDBFactory.prototype, 'open'],
    [IDBDatabase.prototype, 'transaction'],
  ] as const) {
    const broken = vi.spyOn(owner as IDBFactory, method as 'open').mockImplementation(() => {
      throw new DOMException('Connection to Indexed Database server lost', 'UnknownError');
    });
    onTestFinished(() => broken.mockRestore());
  }
  expect(await Promise.all([store.remove('sent'), store.set('typed', 2)])).toEqual([undefined, true]);
  vi.restoreAllMocks();
  // A new instance reads what the app would find after a restart.
  const again = TestBed.runInInjectionContext(() => new KeyValueStore());
  expect([await again.keys(), await again.get('typed')]).toEqual([['typed'], 2]);
});

it("KeyValueStore.set() returns 'late' when storing a value takes more than 5 s", async () => {
  const store = TestBed.inject(KeyValueStore);
  await store.clear();
  const end = await blockStorage();
  vi.useFakeTimers();
  for (const value of [1, 2]) {
    const onStored = vi.fn();
    const storing = store.set('typed', value).then(onStored);
    await vi.advanceTimersByTimeAsync(4900);
    expect(onStored).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(100);
    await storing;
    expect(onStored).toHaveBeenCalledWith('late');
  }
  end();
  const again = TestBed.runInInjectionContext(() => new KeyValueStore());
  await until(async () => expect(await again.get('typed')).toBe(2));
});

it.each([
  ['30 s again when the storage has responded before', true, 30_000],
  ['only 0.1 s when the storage has never responded', false, 100],
])('after a timeout, KeyValueStore.get() waits %s', async (_, hasAnswered, ms) => {
  const store = TestBed.runInInjectionContext(() => new KeyValueStore());
  if (hasAnswered) await store.keys();
  await blockStorage();
  vi.useFakeTimers();
  for (const wait of [30_000, ms]) {
    const read = vi.fn();
    const reading = store.get('typed', 30_000).then(read);
    await vi.advanceTimersByTimeAsync(wait - 1);
    expect(read).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    await reading;
  }
});
