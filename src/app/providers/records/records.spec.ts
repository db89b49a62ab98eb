import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { tapAlertButton, requestOf, requestsOf, until } from '@testing/server';
import { Session } from '../api-service/session';
import { KeyValueStore } from '../device/key-value-store';
import { DraftForm } from '../forms/draft-form';
import { Drafts } from '../forms/drafts';
import type { Values } from './changes';
import type { SharedRecord } from './shared-record';
import type { SentRequest } from './sent-request';
import type { FreshReader } from '../api-service/fresh-reader';
import { Change, Records } from './records';

const toast = () => document.querySelector('ion-toast')?.message;

describe('Records.change()', () => {
  const seen = { name: 'Oak', price: 5 };
  const shown = signal<Values>(seen);
  let now: Values | null | undefined;
  let valuesOf: SharedRecord<Values>['values'];
  let typed = signal<Values>({});
  let draftForm: DraftForm;
  const tree = (more: Partial<SharedRecord<Values>> = {}): SharedRecord<Values> => ({
    seenVersion: shown,
    reread: async () => now,
    whyReadOnly: ({ felled }) => (felled ? 'It was felled.' : undefined),
    values: (row) => valuesOf(row),
    describe: (keys, values) => keys.map((key) => `${key} ${values[key] as string}`).join(),
    ...more,
  });
  const change = (to: Values, more: Partial<Change<Values, unknown>> = {}) => {
    typed.set(to);
    return TestBed.inject(Records).change({
      sender: draftForm,
      record: tree(),
      newValues: to,
      request: (_, agreed) => ['tree', agreed],
      failed: 'Failed',
      ...more,
    });
  };
  const sent = () => until(() => requestOf('tree', 'POST'));

  beforeEach(() => {
    TestBed.inject(Session).storeRecord('UsrDtls', { user: { usr_id: 1 } });
    now = { ...seen };
    shown.set(seen);
    valuesOf = ({ name, price }) => ({ name, price });
    typed = signal<Values>({ ...seen });
    draftForm = TestBed.runInInjectionContext(
      () => new DraftForm(() => 'tree 1', { typed }, { sharedRecord: () => tree() }),
    );
    TestBed.tick();
  });

  it("keeps a colleague's change of another value", async () => {
    now = { name: 'Elm', price: 5 };
    const changed = change({ price: 7 });
    const request = await sent();
    expect(request.data).toEqual({ name: 'Elm', price: 7 });
    request.flush({ status: 200 });
    expect(await changed).toBeTruthy();
  });

  it.each([
    ["overwrites the user's own last save without a question", { price: 8 }, undefined],
    ["asks about a colleague's change that the user has not seen", { name: 'Ash' }, 'Theirs: name Elm'],
  ])("recognises the user's last save when the list has not been reloaded: %s", async (_, to, asked) => {
    now = { name: 'Elm', price: 5 };
    const first = change({ price: 7 });
    (await sent()).flush({ status: 200 });
    await first;
    draftForm.reset();
    now = { name: 'Elm', price: 7 };
    change(to);
    if (asked) await until(() => expect(document.querySelector('ion-alert')?.message).toContain(asked));
    else expect((await sent()).data).toEqual({ name: 'Elm', price: 8 });
  });

  it("overwrites the user's own last save without a question when the list still shows an older value", async () => {
    for (const price of [7, 8]) {
      const saved = change({ price });
      (await sent()).flush({ status: 200 });
      await saved;
      draftForm.reset();
      now = { name: 'Oak', price };
    }
    shown.set({ name: 'Oak', price: 7 });
    change({ price: 9 });
    expect((await sent()).data).toEqual({ name: 'Oak', price: 9 });
  });

  it("asks the user when the screen has shown a colleague's value since the user's last save", async () => {
    const first = change({ price: 7 });
    (await sent()).flush({ status: 200 });
    await first;
    shown.set({ name: 'Oak', price: 9 });
    draftForm.reset();
    now = { name: 'Oak', price: 7 };
    change({ price: 8 });
    await until(() => expect(document.querySelector('ion-alert')?.message).toContain('Theirs: price 7'));
  });

  it.each<[string, () => void, string]>([
    ['is deleted', () => (now = null), 'This is already deleted. Nothing was sent this time.'],
    [
      'cannot be read',
      () => (now = undefined),
      'Not sent: the server did not answer. What you entered is still here.',
    ],
    ['is read-only', () => (now = { ...seen, felled: 1 }), 'It was felled.'],
  ])('sends nothing when the record %s', async (_, become, text) => {
    become();
    expect(await change({ price: 7 })).toBeUndefined();
    await until(() => expect(toast()).toContain(text));
    expect([requestsOf('tree'), draftForm.isClosed()]).toEqual([[], false]);
  });

  it.each<[string, Values, Values | undefined]>([
    ['Save mine', { price: 7 }, { name: 'Elm', price: 7 }],
    ['Keep theirs', { price: 7, name: 'Ash' }, undefined],
  ])('closes the form when the user resolves a conflict with "%s"', async (text, to, data) => {
    now = { name: 'Elm', price: 9 };
    const leave = vi.fn();
    const changed = change(to, { onKeepTheirs: leave });
    await tapAlertButton(text);
    if (data) {
      const request = await sent();
      expect(request.data).toEqual(data);
      request.flush({ status: 200 });
    }
    expect(!!(await changed)).toBe(!!data);
    expect([leave.mock.calls.length, draftForm.isClosed()]).toEqual([data ? 0 : 1, true]);
  });

  const lose = async (to: Values, more?: Partial<Change<Values, unknown>>) => {
    const lost = change(to, more);
    now = undefined; // The record can't be read, so nobody can tell whether the change has arrived.
    (await sent()).error();
    await lost;
    expect(draftForm.isUnconfirmed()).toBe(true);
  };

  it('does not send again when the last save has arrived', async () => {
    await lose({ price: 7 });
    now = { name: 'Oak', price: 7 };
    expect(await change({ price: 7 }, { done: 'Saved' })).toBeTruthy();
    expect(requestsOf('tree')).toEqual([]);
  });

  it.each([
    ['has not arrived', 7, { status: 200, data: seen }, /^Refused$/],
    ['has arrived with another value', 8, { status: 200, data: { ...seen, price: 7 } }, /^Refused$/],
    ['cannot be checked', 7, { status: 500 }, /^Refused\. But it may be done already/],
  ])("shows the server's refusal when an earlier try %s", async (_, price, reply, text) => {
    await lose({ price: 7 });
    const of = tree({ reread: (reader) => reader.get<Values>('now') });
    const refused = change({ price }, { record: of, failed: 'Refused' });
    (await until(() => requestOf('now'))).flush(reply);
    if (reply.status === 500) await tapAlertButton('Send again');
    (await sent()).flush({ status: 500 });
    await refused;
    await until(() => expect(toast()).toMatch(text));
  });

  it('passes the last request to reread() after a lost reply', async () => {
    const asked: unknown[] = [];
    const read = async (_: FreshReader, sent?: SentRequest) => {
      asked.push(sent?.changedValues);
      return now;
    };
    await lose({ price: 7 }, { record: tree({ reread: read }) });
    expect(asked).toEqual([undefined, { price: 7 }]);
  });

  it("keeps a value group together when a restored draft conflicts with a colleague's change", async () => {
    const today = signal<Values>({ name: 'Oak', price: 5 });
    const of = tree({ seenVersion: today, valueGroups: [['name', 'price']] });
    const open = () => {
      const typed = signal<Values>({});
      const draftForm = TestBed.runInInjectionContext(
        () => new DraftForm(() => 'tree 2', { typed }, { sharedRecord: () => of }),
      );
      draftForm.fill({ typed: today() });
      TestBed.tick();
      return { typed, draftForm };
    };
    const first = open();
    await until(() => {
      first.typed.update((it) => ({ ...it, price: 7 }));
      expect(first.draftForm.hasUnsavedChanges()).toBe(true);
    });
    await until(async () => {
      TestBed.tick();
      expect(await TestBed.inject(Drafts).readPartNames()).toHaveLength(2);
    });
    now = { name: 'Elm', price: 9 };
    today.set(now);
    const again = open();
    await until(() => expect(again.typed()).toEqual({ name: 'Elm', price: 7 }));
    change({}, { sender: again.draftForm, record: of, newValues: again.typed() });
    await until(() =>
      expect(document.querySelector('ion-alert')?.message).toBe(
        'Theirs: name Elm,price 9\n\nYours: name Oak,price 7',
      ),
    );
    await tapAlertButton('Save mine');
    expect((await sent()).data).toEqual({ name: 'Oak', price: 7 });
  });

  it('a restored draft keeps a value that the user has changed back after a lost reply', async () => {
    draftForm.fill({ typed: seen });
    await lose({ name: 'Oak', price: 7 });
    typed.set(seen);
    expect(draftForm.hasUnsavedChanges()).toBe(true);
    const store = TestBed.inject(KeyValueStore);
    await until(async () => {
      TestBed.tick();
      const part = (await store.keys()).find((key) => key.endsWith('/typed'))!;
      expect(await store.get(part)).toEqual({ price: 5 });
    });
    shown.set((now = { name: 'Elm', price: 7 }));
    draftForm.fill({ typed: now });
    expect(typed()).toEqual({ name: 'Elm', price: 5 });

    const again = signal<Values>({});
    draftForm = TestBed.runInInjectionContext(
      () => new DraftForm(() => 'tree 1', { typed: again }, { sharedRecord: () => tree() }),
    );
    draftForm.fill({ typed: now });
    TestBed.tick();
    await until(() => expect(again()).toEqual({ name: 'Elm', price: 5 }));
    change(again());
    expect((await sent()).data).toEqual({ name: 'Elm', price: 5 });
  });

  it('asks the user when a delayed save has overwritten their correction', async () => {
    await lose({ name: 'Oak', price: 7 });
    now = seen;
    await lose(seen);
    now = { name: 'Oak', price: 7 };
    change(seen);
    await until(() => expect(document.querySelector('ion-alert')?.message).toContain('Yours: price 5'));
    await tapAlertButton('Save mine');
    expect((await sent()).data).toEqual(seen);
  });

  it('sends nothing when a save whose reply was lost has already restored the original value', async () => {
    await lose({ name: 'Elm', price: 7 });
    now = seen;
    await lose({ name: 'Elm', price: 5 });
    now = { name: 'Elm', price: 5 };
    change(now, { done: 'Saved' });
    await until(() => expect(toast()).toBe('Saved'));
    expect(requestsOf('tree')).toEqual([]);
  });

  it('asks before repeating an action when the record does not show whether it was done', async () => {
    valuesOf = ({ state = 'open' }) => ({ state });
    const action = { action: { confirmLabel: 'Escalate' }, newValues: { state: 'open', level: 2 } };
    await lose({ level: 2 }, action);
    now = { state: 'open' };
    change({ level: 2 }, action);
    await tapAlertButton('Send again');
    expect((await sent()).data).toEqual({ state: 'open', level: 2 });
  });

  it('sends nothing when a colleague may have done the same action', async () => {
    valuesOf = ({ state = 'open' }) => ({ state });
    const action = { action: { confirmLabel: 'Close' } };
    await lose({ state: 'closed', note: 'mine' }, action);
    now = { state: 'closed' };
    expect(await change({ state: 'closed', note: 'mine' }, action)).toBeUndefined();
    await until(() =>
      expect(toast()).toMatch(/^state closed. This may be done already, by you or by a colleague/),
    );
    expect([requestsOf('tree'), draftForm.isClosed()]).toEqual([[], false]);
  });

  it('uses the values on the screen when the server refuses the re-read', async () => {
    valuesOf = ({ state = 'open' }) => ({ state });
    const of = tree({ reread: (reader) => reader.get<Values>('now') });
    const escalate = async (level: number, reply: object) => {
      const changed = change(
        { level },
        { record: of, request: (row) => ['tree', { from: row['level'], to: level }] },
      );
      (await until(() => requestOf('now'))).flush(reply);
      const request = await sent();
      request.flush({ status: 200 });
      await changed;
      return request.data;
    };
    await escalate(2, { status: 200, data: { level: 1 } });
    shown.set({ level: 2 });
    draftForm.reset();
    expect(await escalate(3, { status: 500 })).toEqual({ from: 2, to: 3 });
  });

  it("lists a colleague's changes in the question before deleting", async () => {
    now = { name: 'Oak', price: 9 };
    const from = {};
    const removed = change(
      {},
      { sender: from, newValues: null, action: { confirmLabel: 'Delete', question: 'Delete Oak?' } },
    );
    await until(() =>
      expect(document.querySelector('ion-alert')?.message).toMatch(
        /^Delete Oak\?\s+This has changed: price 9/,
      ),
    );
    expect(document.querySelector('ion-alert .app-removes')?.textContent).toBe('Delete');
    await tapAlertButton('Delete');
    (await sent()).flush({ status: 200 });
    expect(await removed).toBeTruthy();
  });
});

describe('Records.add()', () => {
  it('retries reading the existing ids before sending when the first attempt has failed', async () => {
    const before = vi.fn().mockResolvedValueOnce(undefined).mockResolvedValue([3]);
    const text = signal('');
    const arrivalCheck = () => ({ run: async () => false as const, existingIds: before });
    const draftForm = TestBed.runInInjectionContext(
      () => new DraftForm(() => 'tree', { text }, { arrivalCheck }),
    );
    await until(() => {
      TestBed.tick();
      text.set('Oak');
      expect(before).toHaveBeenCalled();
    });
    const options = { sender: draftForm, request: () => ['tree', {}] as const, failed: 'Failed' };
    TestBed.inject(Records).add({ ...options, parent: 'none' });
    (await until(() => requestOf('tree', 'POST'))).error();
    await until(() => expect(draftForm.unconfirmedRequest()?.existingIds).toEqual([3]));
  });

  const correct = async (answerText: string, idsNow?: number[]) => {
    const text = signal('');
    const run = vi.fn().mockResolvedValueOnce(undefined).mockResolvedValue({ data: 1 });
    const existingIds = vi.fn().mockResolvedValueOnce([]).mockResolvedValue(idsNow);
    const arrivalCheck = () => ({ run, existingIds });
    const draftForm = TestBed.runInInjectionContext(
      () => new DraftForm(() => 'tree', { text }, { arrivalCheck }),
    );
    TestBed.tick();
    text.set('Oak');
    const options = { sender: draftForm, request: () => ['tree', {}] as const, failed: 'Failed' };
    const lost = TestBed.inject(Records).add({ ...options, parent: 'none' });
    (await until(() => requestOf('tree', 'POST'))).error();
    await lost;
    text.set('Old oak');
    const corrected = TestBed.inject(Records).add({ ...options, parent: 'none' });
    await tapAlertButton(answerText);
    return { draftForm, corrected };
  };

  it('says that the first version was saved when the user leaves a corrected form', async () => {
    const { draftForm, corrected } = await correct('Cancel');
    await corrected;
    draftForm.confirmLeaving();
    const asked = () => [...document.querySelectorAll('ion-alert')].at(-1)?.message;
    await until(() => expect(asked()).toBe('Your earlier entry was saved, without your last changes.'));
  });

  it('shows a failure when the server refuses a second record', async () => {
    await correct('Save another one', [1]);
    (await until(() => requestOf('tree', 'POST'))).flush({ status: 500 });
    await until(() => expect(toast()).toBe('Failed'));
  });

  it('"Save another one" sends nothing when the list of existing records cannot be read', async () => {
    const { corrected } = await correct('Save another one');
    expect(await corrected).toBeUndefined();
    expect(requestsOf('tree')).toEqual([]);
  });

  it.each<[string, object | null | undefined, boolean]>([
    ['sends the record when its parent can be changed', {}, true],
    ['sends nothing when the parent record is closed', { closed: 1 }, false],
    ['sends nothing when the parent record is deleted', null, false],
    ['sends nothing when the parent record cannot be read', undefined, false],
  ])('checks the parent record before it adds a record: %s', async (_, road, isAdded) => {
    const added = TestBed.inject(Records).add({
      sender: {},
      arrivalCheck: { run: async () => false },
      parent: {
        seenVersion: () => undefined,
        reread: async () => road,
        whyReadOnly: (it) => ('closed' in it ? 'The road is closed.' : undefined),
      },
      request: (its) => ['tree', { its }],
      failed: 'Failed',
    });
    if (isAdded) {
      const request = await until(() => requestOf('tree', 'POST'));
      expect(request.data.its).toBe(road);
      request.flush({ status: 200 });
    }
    expect(!!(await added)).toBe(isAdded);
    expect(requestsOf('tree')).toEqual([]);
  });
});
