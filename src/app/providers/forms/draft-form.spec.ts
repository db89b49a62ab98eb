import { EnvironmentInjector, createEnvironmentInjector, runInInjectionContext, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { blockStorage } from '@testing/block-storage';
import { sendToAnyRoute } from '@testing/sending';
import { TestRequest, tapAlertButton, requestOf, settle, until } from '@testing/server';
import { Session } from '../api-service/session';
import { Messages } from '../messages';
import { Cancelled } from '../cancelled';
import { LoadingOverlay } from '../loading-overlay';
import { Screens } from '../screens/screens';
import { KeyValueStore } from '../device/key-value-store';
import type { Values } from '../records/changes';
import { discardForm } from './closings';
import { DraftForm } from './draft-form';
import { Drafts } from './drafts';
import { Delivery } from '../records/delivery';
import { Arrival, ArrivalCheck, SentRequest } from '../records/sent-request';
import type { SharedRecord } from '../records/shared-record';

describe('DraftForm', () => {
  let store: KeyValueStore;
  /** Id of the ticket in the form. Setting the same id simulates loading the ticket again. */
  const ticket = signal(7, { equal: () => false });

  const open = (
    whose?: 'user' | (() => number),
    arrivalCheck?: ArrivalCheck,
    screen = TestBed.inject(EnvironmentInjector),
  ) =>
    runInInjectionContext(screen, () => {
      const remarks = signal('');
      const form = signal({ name: '', phone: '' });
      const draftForm = new DraftForm(
        () => `close ${ticket()}`,
        { remarks, form },
        { draftOwner: whose, arrivalCheck: () => arrivalCheck },
      );
      TestBed.tick();
      return { remarks, form, draftForm };
    });
  const untilStored = (count: number) =>
    until(async () => {
      TestBed.tick();
      expect(await TestBed.inject(Drafts).readPartNames()).toHaveLength(count);
    });
  const typeText = (it: ReturnType<typeof open>) =>
    until(() => {
      it.remarks.set('typed');
      expect(it.draftForm.hasUnsavedChanges()).toBe(true);
    });

  beforeEach(async () => {
    store = TestBed.inject(KeyValueStore);
    await store.clear();
    ticket.set(7);
    TestBed.inject(Session).storeRecord('UsrDtls', { user: { usr_id: 1 } });
  });

  it('restores a draft only for its own record', async () => {
    await typeText(open());
    await untilStored(1);
    const again = open();
    await until(() => expect(again.remarks()).toBe('typed'));
    ticket.set(8);
    TestBed.tick();
    await until(() => expect(again.remarks()).toBe(''));
    ticket.set(7);
    TestBed.tick();
    await until(() => expect(again.remarks()).toBe('typed'));
  });

  it('shows no message about the restored draft when the user returns from the next stage of a task', async () => {
    const toast = vi.spyOn(TestBed.inject(Messages), 'toast');
    const text = signal('');
    const open = () => new DraftForm(() => `stage ${ticket()}`, { text }, { keepsDraft: () => 'unasked' });
    const draftForm = TestBed.runInInjectionContext(open);
    TestBed.tick();
    await until(() => {
      text.set('typed');
      expect(draftForm.hasUnsavedChanges()).toBe(true);
    });
    await untilStored(1);
    for (const [stage, entered] of [
      [8, ''],
      [7, 'typed'],
    ] as const) {
      ticket.set(stage);
      TestBed.tick();
      await until(() => expect(text()).toBe(entered));
    }
    await settle(50);
    expect(toast).not.toHaveBeenCalled();
  });

  const readSlowly = (wait: () => Promise<unknown>) => {
    const get = store.get.bind(store);
    const late = (key: string) => wait().then(() => get(key));
    return vi.spyOn(store, 'get').mockImplementation(late as typeof store.get);
  };

  it('shows the loading overlay until a slow phone has restored the draft', async () => {
    await typeText(open());
    await untilStored(1);
    const overlay = TestBed.inject(LoadingOverlay);
    readSlowly(() => settle(400));
    const again = open();
    await until(() => expect(overlay.isShown()).toBe(true));
    expect(again.remarks()).toBe('');
    await until(() => expect(overlay.isShown()).toBe(false));
    expect(again.remarks()).toBe('typed');
    vi.restoreAllMocks();
  });

  it.each([
    ['a slow phone reads it', true],
    ['the app checks whether it has arrived', false],
  ])('keeps the draft when the user leaves while %s', async (_, isSlow) => {
    const opened = open();
    await typeText(opened);
    const sent = sendToAnyRoute('a', {}, { sender: opened.draftForm, failed: 'Failed' });
    (await until(() => requestOf('a', 'POST'))).error();
    await sent;
    await untilStored(2);
    let release!: () => void;
    const released = new Promise<void>((go) => (release = go));
    const reading = readSlowly(() => released);
    if (!isSlow) release();
    const [overlay, toast] = [TestBed.inject(LoadingOverlay), vi.spyOn(TestBed.inject(Messages), 'toast')];
    const run = vi.fn(() => new Promise<Arrival>(() => undefined));
    const screen = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
    open(undefined, { run }, screen);
    await until(() => expect([overlay.isShown(), run.mock.calls.length]).toEqual([true, isSlow ? 0 : 1]));
    expect(await TestBed.inject(Screens).confirmLeaving('/', true)).toBe(isSlow);
    screen.destroy();
    await until(() => expect(overlay.isShown()).toBe(false));
    release();
    await settle(50);
    expect([overlay.isShown(), run.mock.calls.length, toast.mock.calls]).toEqual([false, isSlow ? 0 : 1, []]);
    reading.mockRestore();
    const again = open();
    await until(() => expect([again.remarks(), again.draftForm.isUnconfirmed()]).toEqual(['typed', true]));
  });

  it.each([
    ['no', 'the user has opened another screen', '/next', false, 0],
    ['no', 'the user has opened another screen, which has loaded', '/next', true, 0],
    ['a', 'only the query of the address has changed', '?id=7', false, 1],
  ])('shows %s message about the restored draft when %s', async (_, __, next, isLoaded, times) => {
    await typeText(open());
    await untilStored(1);
    const toast = vi.spyOn(TestBed.inject(Messages), 'toast');
    const address = location.href;
    onTestFinished(() => history.replaceState(null, '', address));
    const again = open();
    again.draftForm.screen.set({ heading: 'Close', at: location.pathname + location.search });
    history.replaceState(null, '', next);
    if (isLoaded) ticket.set(7);
    TestBed.tick();
    await until(() => expect(again.remarks()).toBe('typed'));
    await settle(50);
    expect(toast).toHaveBeenCalledTimes(times);
  });

  it('keeps the stored draft when the user discards new input before the draft has loaded', async () => {
    await typeText(open());
    await untilStored(1);
    const reading = readSlowly(() => settle(1000));
    const { remarks, draftForm } = open();
    remarks.set('new');
    const leave = draftForm.confirmLeaving();
    await tapAlertButton('Discard');
    expect([await leave, draftForm.hasUnsavedChanges()]).toEqual([true, false]);
    reading.mockRestore();
    const again = open();
    await until(() => expect(again.remarks()).toBe('typed'));
  });

  it('keeps a draft that a slow phone could not read in time', async () => {
    await typeText(open());
    await untilStored(1);
    const get = vi.spyOn(store, 'get').mockResolvedValue(undefined);
    const late = open();
    await until(() => expect(get).toHaveBeenCalled());
    await settle(50);
    expect(late.remarks()).toBe('');
    get.mockRestore();
    const again = open();
    await until(() => expect(again.remarks()).toBe('typed'));
  });

  it.each([0, 200])(
    'keeps the stored draft when the phone fails to read it a second time (first read: %i ms)',
    async (ms) => {
      const key = 'entry/1//close 7/remarks';
      await store.set(key, 'typed');
      const get = readSlowly(() => settle(ms));
      const { remarks } = open();
      if (!ms) await until(() => expect(remarks()).toBe('typed'));
      ticket.set(8);
      TestBed.tick();
      await settle(ms + 100);
      get.mockResolvedValue(undefined);
      ticket.set(7);
      TestBed.tick();
      await settle(50);
      TestBed.tick();
      get.mockRestore();
      expect(await store.get(key)).toBe('typed');
    },
  );

  it('stores what the user types after the session has expired', async () => {
    const opened = open();
    await typeText(opened);
    await untilStored(1);
    const session = TestBed.inject(Session);
    session.expire();
    TestBed.tick();
    opened.remarks.set('typed to the end');
    TestBed.tick();
    session.storePosition({ user: { usr_id: 1 } });
    const again = open();
    await until(() => expect(again.remarks()).toBe('typed to the end'));
  });

  it('restores the draft as unsent when the session had expired before the save', async () => {
    const session = TestBed.inject(Session);
    session.store('x-access-token', 'old');
    const opened = open();
    await typeText(opened);
    const sent = sendToAnyRoute('a', {}, { sender: opened.draftForm, failed: 'Failed' });
    (await until(() => requestOf('a', 'POST'))).flush('', { status: 403 });
    await expect(sent).rejects.toBeInstanceOf(Cancelled);
    session.storePosition({ user: { usr_id: 1 } });
    const again = open();
    await until(() => expect(again.remarks()).toBe('typed'));
    expect(again.draftForm.isUnconfirmed()).toBe(false);
  });

  it('keeps the input when the record is loaded again', async () => {
    const opened = open();
    await typeText(opened);
    ticket.set(7);
    TestBed.tick();
    expect(opened.remarks()).toBe('typed');
  });

  it('restores only the values that the user has changed', async () => {
    const { form, draftForm } = open();
    draftForm.fill({ form: { name: 'Lake Park', phone: '1' } });
    await until(() => {
      form.update((it) => ({ ...it, name: 'Lake Side Park' }));
      expect(draftForm.hasUnsavedChanges()).toBe(true);
    });
    await untilStored(1);
    const again = open();
    again.draftForm.fill({ form: { name: 'Lake Park', phone: '2' } });
    await until(() => expect(again.form()).toEqual({ name: 'Lake Side Park', phone: '2' }));
  });

  it('a restored draft is compared with the values that were loaded before the user typed', async () => {
    const stored = signal({ name: 'Lake Park', phone: '1', photo: '/a.jpg' });
    const taken = signal<string[]>([]);
    const park: SharedRecord<Values> = {
      seenVersion: stored,
      reread: async () => stored(),
      values: (it) => it,
      describe: () => '',
    };
    const edit = (now: Partial<ReturnType<typeof stored>>) =>
      TestBed.runInInjectionContext(() => {
        stored.update((it) => ({ ...it, ...now }));
        const form = signal<Record<string, string>>({});
        const draftForm = new DraftForm(
          () => 'park 3',
          { form },
          { sharedRecord: () => park, additionalChangedKeys: taken },
        );
        draftForm.fill({ form: stored() });
        TestBed.tick();
        return { form, draftForm };
      });
    const opened = edit({});
    await until(() => {
      opened.form.update((form) => ({ ...form, name: 'Lake Side Park' }));
      expect(opened.draftForm.hasUnsavedChanges()).toBe(true);
    });
    taken.set(['photo']);
    await untilStored(2);
    const { draftForm, form } = edit({ name: 'Lake View Park', phone: '2', photo: '/b.jpg' });
    await until(() => expect(form()['name']).toBe('Lake Side Park'));
    expect(draftForm.seenRecord.values()).toEqual({ name: 'Lake Park', phone: '2', photo: '/a.jpg' });
    draftForm.reset();
    expect(draftForm.seenRecord.values()).toEqual(stored());
  });

  it('shows only typed texts, not selected ids, in the list of unsent forms', async () => {
    const form = signal<Values>({});
    const [chosen, remarks] = [signal<number[]>([]), signal('')];
    const draftForm = TestBed.runInInjectionContext(
      () => new DraftForm(() => 'spot', { form, chosen, remarks }),
    );
    draftForm.screen.set({ heading: 'Add spot', at: '/' });
    await until(async () => {
      TestBed.tick();
      form.set({ rd_id: 301, corner: 'At the corner', floors: '2' });
      chosen.set([1, 2]);
      remarks.set('by the well');
      const [listed] = await TestBed.inject(Drafts).list();
      expect(listed?.text).toBe('At the corner, 2, by the well');
    });
  });

  it('merges the draft with what the user types while the draft is loading', async () => {
    const { form } = open();
    await until(() => {
      form.set({ name: 'Lake Park', phone: '1' });
      TestBed.tick();
    });
    await untilStored(1);
    const again = open();
    again.form.update((it) => ({ ...it, phone: '7' }));
    TestBed.tick();
    await until(() => expect(again.form()).toEqual({ name: 'Lake Park', phone: '7' }));
  });

  it('merges the draft with what the user types in a nested record while the draft is loading', async () => {
    const open = () =>
      TestBed.runInInjectionContext(() => {
        const ticket = signal({ text: '', citizen: { name: '', phone: '', street: '' } });
        const draftForm = new DraftForm(() => 'ticket', { ticket });
        TestBed.tick();
        const type = (its: object) => ticket.update((it) => ({ ...it, citizen: { ...it.citizen, ...its } }));
        return { ticket, draftForm, type };
      });
    const opened = open();
    await until(() => {
      opened.type({ name: 'Padma', phone: '9000000177' });
      expect(opened.draftForm.hasUnsavedChanges()).toBe(true);
    });
    await untilStored(1);
    const again = open();
    again.type({ street: 'Canal Street' });
    const citizen = { name: 'Padma', phone: '9000000177', street: 'Canal Street' };
    await until(() => expect(again.ticket()).toEqual({ text: '', citizen }));
  });

  it('stays empty when the user clears the text just before the record is loaded again', async () => {
    const opened = open();
    opened.draftForm.screen.set({ heading: 'Close', at: '/' });
    await typeText(opened);
    await untilStored(2);
    opened.remarks.set('');
    ticket.set(7);
    await untilStored(0);
    await settle(50);
    expect(opened.remarks()).toBe('');
  });

  it('keeps separate drafts for each secretariat', async () => {
    const session = TestBed.inject(Session);
    const opened = open();
    await typeText(opened);
    await untilStored(1);
    session.selectSvm({ svm_id: 502, svm_nm: 'Old Fort-9' });
    TestBed.tick();
    await until(() => expect(opened.remarks()).toBe(''));
    session.selectSvm(null);
    TestBed.tick();
    await until(() => expect(opened.remarks()).toBe('typed'));
  });

  it('does not restore the draft when the user selects another secretariat while the draft is loading', async () => {
    await typeText(open());
    await untilStored(1);
    const opened = open();
    TestBed.inject(Session).selectSvm({ svm_id: 502, svm_nm: 'Old Fort-9' });
    TestBed.tick();
    await store.keys();
    await settle();
    expect(opened.remarks()).toBe('');
  });

  it('restores the draft in another secretariat when `draftOwner` is "user"', async () => {
    await typeText(open('user'));
    await untilStored(1);
    TestBed.inject(Session).selectSvm({ svm_id: 502, svm_nm: 'Old Fort-9' });
    const again = open('user');
    await until(() => expect(again.remarks()).toBe('typed'));
  });

  it('deletes the draft once the form is sent', async () => {
    const opened = open();
    await typeText(opened);
    await untilStored(1);
    const sent = sendToAnyRoute('a', {}, { sender: opened.draftForm, failed: 'Failed' });
    (await until(() => requestOf('a', 'POST'))).flush({ status: 200 });
    await sent;
    await expect(
      sendToAnyRoute('a', {}, { sender: opened.draftForm, failed: 'Failed' }),
    ).rejects.toBeInstanceOf(Cancelled);
    expect(opened.draftForm.hasUnsavedChanges()).toBe(false);
    await untilStored(0);
    opened.draftForm.reset();
    expect(opened.remarks()).toBe('');
  });

  it('clears the other open copy when one is sent', async () => {
    const [below, above] = [open(), open()];
    await typeText(below);
    await typeText(above);
    above.draftForm.close();
    expect([below.remarks(), below.draftForm.hasUnsavedChanges()]).toEqual(['', false]);
  });

  it.each<[string, (draftForm: DraftForm) => unknown]>([
    ['sent the same form', (draftForm) => draftForm.close()],
    [
      'discarded the form in the list of unsent forms',
      () => discardForm(TestBed.inject(Drafts), '1//close 7/', { heading: '', at: '', text: 'typed' }),
    ],
  ])('clears the same input when another tab has %s', async (_, end) => {
    const elsewhere = new BroadcastChannel('entries');
    const closingMessage = new Promise<MessageEvent>((tell) => elsewhere.addEventListener('message', tell));
    const closedForm = open();
    await typeText(closedForm);
    end(closedForm.draftForm);
    const [sameInput, newerInput] = [open(), open()];
    await typeText(sameInput);
    await typeText(newerInput);
    newerInput.remarks.set('typed further');
    await store.clear();
    elsewhere.postMessage((await closingMessage).data);
    await until(() => expect(sameInput.remarks()).toBe(''));
    expect(newerInput.remarks()).toBe('typed further');
    elsewhere.close();
    await untilStored(1);
    const again = open();
    await until(() => expect(again.remarks()).toBe('typed further'));
  });

  it('marks the restored draft as unconfirmed when the app was closed during a save', async () => {
    const opened = open();
    await typeText(opened);
    const sent = sendToAnyRoute('a', {}, { sender: opened.draftForm, failed: 'Failed' });
    await untilStored(2);
    const again = open();
    await until(() => expect([again.remarks(), again.draftForm.isUnconfirmed()]).toEqual(['typed', true]));
    TestBed.tick();
    (await until(() => requestOf('a', 'POST'))).flush({ status: 500 });
    await sent;
    await untilStored(1);
  });

  it('marks an unchanged form as unconfirmed when the app was closed during a save', async () => {
    sendToAnyRoute('a', {}, { sender: open().draftForm, failed: 'Failed' });
    await untilStored(1);
    const again = open();
    await until(() => expect(again.draftForm.isUnconfirmed()).toBe(true));
    requestOf('a', 'POST');
  });

  it.each<[string, Arrival, remarks: string, said: RegExp]>([
    ['deletes it when the save has arrived', { data: {} }, '', /^What you sent last was saved/],
    ['restores it when the save has not arrived', false, 'typed', /^What you entered is back/],
  ])(
    'restores or deletes the draft when the app was closed during a save: %s',
    async (_, found, remarks, said) => {
      const opened = open();
      await typeText(opened);
      sendToAnyRoute('a', { remarks: 'typed' }, { sender: opened.draftForm, failed: 'Failed' });
      await untilStored(2);
      const run = vi.fn(async () => found);
      const again = open(undefined, { run });
      await until(() => expect(document.querySelector('ion-toast')?.message).toMatch(said));
      expect(again.remarks()).toBe(remarks);
      expect(run).toHaveBeenCalledWith(expect.objectContaining({ rte: 'a', body: { remarks: 'typed' } }));
      requestOf('a', 'POST');
    },
  );

  it.each([
    ['got no reply', (it: TestRequest) => it.error(), true],
    ['was interrupted when the app was closed', () => undefined, false],
  ])('asks the user only once about a save that %s', async (_, end, ends) => {
    let asked = 0;
    const run = async (sent: SentRequest) => {
      if (!sent.existingIds) asked++;
      await store.keys();
      sent.existingIds = [4];
      return false as const;
    };
    const opened = open(undefined, { run });
    await typeText(opened);
    const sending = sendToAnyRoute('a', {}, { sender: opened.draftForm, failed: 'Failed' });
    end(await until(() => requestOf('a', 'POST')));
    if (ends) await sending;
    for (let times = 0; times < 2; times++) {
      await untilStored(2);
      const again = open(undefined, { run });
      await until(() => expect(again.draftForm.isUnconfirmed()).toBe(true));
    }
    expect(asked).toBe(1);
  });

  it('asks the user to remove a value again when the removal has not arrived', async () => {
    const opened = open();
    await typeText(opened);
    const [to, left] = [{ owner: null }, { owner: 'Meena' }];
    TestBed.inject(Delivery).sendOnce(
      'a',
      {},
      { sender: opened.draftForm, failed: 'Failed', changedValues: to, valuesOfEarlierTries: left },
    );
    await untilStored(2);
    open(undefined, { run: async () => false });
    await until(() =>
      expect(document.querySelector('ion-toast')?.message).toContain('please remove it again'),
    );
    requestOf('a', 'POST');
  });

  it('runs the arrival check only once when the record is loaded again', async () => {
    const opened = open();
    await typeText(opened);
    sendToAnyRoute('a', { remarks: 'typed' }, { sender: opened.draftForm, failed: 'Failed' });
    await untilStored(2);
    let answer!: (found: Arrival) => void;
    const run = vi.fn(() => new Promise<Arrival>((resolve) => (answer = resolve)));
    const again = open(undefined, { run });
    await until(() => expect(run).toHaveBeenCalled());
    ticket.set(7);
    TestBed.tick();
    await store.keys();
    await settle();
    answer({ data: {} });
    await untilStored(0);
    expect([again.remarks(), again.draftForm.hasUnsavedChanges(), run.mock.calls.length]).toEqual([
      '',
      false,
      1,
    ]);
    requestOf('a', 'POST');
  });

  it('reads the existing ids again after a new photo when the first attempt has failed', async () => {
    const before = vi.fn(async (): Promise<number[] | undefined> => [1, 2]).mockResolvedValueOnce(undefined);
    const run = vi.fn(async () => false as const);
    const newUrls = signal<string[]>([]);
    const photos = { toDraft: () => 1, restore: () => undefined, newUrls };
    const remarks = signal('');
    const draftForm = TestBed.runInInjectionContext(
      () =>
        new DraftForm(
          () => 'bin',
          { remarks, photos },
          { arrivalCheck: () => ({ run, existingIds: before }) },
        ),
    );
    const isAsked = (times: number) =>
      until(() => {
        TestBed.tick();
        remarks.set('typed');
        expect(before).toHaveBeenCalledTimes(times);
      });
    await isAsked(1);
    newUrls.set(['/uploads/7.jpg']);
    await isAsked(2);
    const sent = sendToAnyRoute('a', {}, { sender: draftForm, failed: 'Failed' });
    (await until(() => requestOf('a', 'POST'))).error();
    await sent;
    expect(run).toHaveBeenCalledWith(expect.objectContaining({ existingIds: [1, 2] }));
  });

  it('fills in loaded values except those that the user has changed', async () => {
    const opened = open();
    await typeText(opened);
    opened.form.update((form) => ({ ...form, name: 'Ravi' }));
    opened.draftForm.fill({ form: { name: 'Lakshmi', phone: '9000000011' }, remarks: 'stored' });
    expect([opened.form(), opened.remarks()]).toEqual([{ name: 'Ravi', phone: '9000000011' }, 'typed']);
  });

  it('deletes the draft when the user discards it', async () => {
    const opened = open();
    await typeText(opened);
    const stay = opened.draftForm.confirmLeaving();
    await tapAlertButton('Keep editing');
    expect(await stay).toBe(false);
    await until(() => expect(document.querySelector('ion-alert')).toBeNull());
    const leave = opened.draftForm.confirmLeaving();
    await tapAlertButton('Discard');
    expect(await leave).toBe(true);
    await untilStored(0);
  });

  it('stores the draft for the secretariat that owns it', async () => {
    const session = TestBed.inject(Session);
    session.selectSvm({ svm_id: 4, svm_nm: 'Old Fort' });
    await typeText(open(() => 5));
    await untilStored(1);
    session.selectSvm({ svm_id: 6, svm_nm: 'Lake View' });
    const again = open(() => 5);
    await until(() => expect(again.remarks()).toBe('typed'));
  });

  it('asks before leaving when the phone has not read the draft yet', async () => {
    const reading = vi.spyOn(IDBObjectStore.prototype, 'get').mockReturnValue({} as IDBRequest);
    onTestFinished(() => reading.mockRestore());
    const { remarks, draftForm } = open();
    remarks.set('typed');
    const leave = draftForm.confirmLeaving();
    await tapAlertButton('Keep editing');
    expect([await leave, remarks()]).toEqual([false, 'typed']);
  });

  const typeDraft = async () => {
    const remarks = signal('');
    const draftForm = TestBed.runInInjectionContext(
      () => new DraftForm(() => `park ${ticket()}`, { remarks }, { keepsDraft: () => true }),
    );
    await until(() => {
      TestBed.tick();
      remarks.set('typed');
      expect(draftForm.hasUnsavedChanges()).toBe(true);
    });
    return { remarks, draftForm };
  };

  it('warns the user when the phone has no room for the draft', async () => {
    onTestFinished(() => void vi.restoreAllMocks());
    for (const does of ['get', 'put'] as const)
      vi.spyOn(IDBObjectStore.prototype, does).mockImplementation(() => {
        throw new DOMException('', 'QuotaExceededError');
      });
    const { remarks, draftForm } = await typeDraft();
    const leave = draftForm.confirmLeaving();
    await tapAlertButton('Keep');
    await until(() => expect(document.body.textContent).toContain('no room to keep it'));
    await tapAlertButton('Keep editing');
    expect([await leave, remarks()]).toEqual([false, 'typed']);
  });

  it('stores the draft after the user has left on a slow phone', async () => {
    const { draftForm } = await typeDraft();
    const endBusy = await blockStorage();
    const leave = draftForm.confirmLeaving();
    await tapAlertButton('Keep');
    vi.useFakeTimers();
    await until(async () => {
      await vi.advanceTimersByTimeAsync(1000);
      expect(document.body.textContent).toContain('Not kept on this phone yet');
    });
    vi.useRealTimers();
    await tapAlertButton('Leave');
    expect(await leave).toBe(true);
    endBusy();
    await untilStored(1);
  });

  it('deletes all parts of a draft in one transaction', async () => {
    const { remarks, form, draftForm } = open();
    await until(() => {
      remarks.set('typed');
      form.set({ name: 'Lake Park', phone: '' });
      expect(draftForm.hasUnsavedChanges()).toBe(true);
    });
    await untilStored(2);
    const transactions = new Set();
    const remove = IDBObjectStore.prototype.delete;
    const removing = vi.spyOn(IDBObjectStore.prototype, 'delete').mockImplementation(function (
      this: IDBObjectStore,
      key,
    ) {
      if (!`${key as string}`.endsWith('sent')) transactions.add(this.transaction);
      return remove.call(this, key);
    });
    onTestFinished(() => removing.mockRestore());
    draftForm.close();
    await untilStored(0);
    expect(transactions.size).toBe(1);
  });
});
