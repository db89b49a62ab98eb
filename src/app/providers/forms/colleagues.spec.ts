import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { tap, until } from '@testing/server';
import { Colleagues } from './colleagues';
import { Outbox } from './outbox';
import { Seen } from './seen';

describe('a change over the record as it is now', () => {
  const before = { name: 'Oak', price: 5 };
  const leave = vi.fn();
  const changed = signal<string[]>([]);
  const seen = new Seen(() => before, changed);
  const from = { outbox: new Outbox(), seen, closed: () => false, unsaved: () => true, close: vi.fn() };
  const goOn = (now: object | null | undefined, typed?: object, entered: object = { price: 7 }) => {
    changed.set(Object.keys(entered));
    seen.restore(undefined);
    if (typed) from.outbox.doubt.set({ rte: 'add', body: {}, photos: [], typed: { typed } });
    return TestBed.inject(Colleagues).overNow({
      entered: entered as Record<string, unknown>,
      read: async () => now as Record<string, unknown>,
      said: (keys, theirs) => keys.map((key) => theirs[key]).join(),
      from,
      leave,
    });
  };
  afterEach(() => from.outbox.begin());
  const answer = (text: string) =>
    tap(() =>
      [...document.querySelectorAll<HTMLElement>('ion-alert button')].find(
        (it) => it.textContent.trim() === text,
      ),
    );

  it.each<[string, object, object | undefined, object]>([
    ['keeps what others have changed', { name: 'Elm', price: 5 }, undefined, { name: 'Elm', price: 7 }],
    [
      "is no colleague's where it was sent before",
      { ...before, price: 6 },
      { price: 6 },
      { ...before, price: 7 },
    ],
  ])('%s', async (_, now, sent, record) => {
    expect(await goOn(now, sent)).toEqual(record);
  });

  it.each(['/7.jpg', [{ url: '/7.jpg' }]])(
    "is no colleague's where photos were sent before: %o",
    async (photo) => {
      from.outbox.doubt.set({ rte: 'add', body: {}, photos: ['/7.jpg'] });
      expect(await goOn({ photo }, undefined, { photo: '/8.jpg' })).toEqual({ photo: '/8.jpg' });
    },
  );

  it.each([
    ['Save mine', { price: 7 }, { name: 'Elm', price: 7 }],
    ['Keep theirs', { price: 7, size: 3 }, { name: 'Elm', price: 9, size: 3 }],
    ['Keep theirs', { price: 7, name: 'Elm' }, undefined],
  ])('is asked about where both have changed the same: %s of %o', async (text, changes, expected) => {
    const now = { name: 'Elm', price: 9 };
    const record = goOn(now, undefined, changes);
    await answer(text);
    expect(await record).toEqual(expected);
    expect(leave.mock.calls).toEqual(expected ? [] : [[now]]);
    expect(from.close).toHaveBeenCalledTimes(expected ? 0 : 1);
  });

  it.each([
    [undefined, /^Nothing was sent/],
    [null, /^This was deleted/],
  ])('ends where the record is %o', async (now, said) => {
    expect(await goOn(now)).toBeUndefined();
    await until(() => expect(document.querySelector('ion-toast')?.message).toMatch(said));
  });

  it.each<[string | undefined, string, boolean]>([
    ['', '', true],
    [undefined, '', false],
    ['Oak Road', 'Save mine', true],
    ['Oak Road', 'Keep theirs', false],
  ])('replaces something whole unless that is %o by now: %s', async (theirs, text, expected) => {
    const may = TestBed.inject(Colleagues).mayReplace(async () => theirs);
    if (text) await answer(text);
    expect(await may).toBe(expected);
  });
});
