import { TestBed } from '@angular/core/testing';
import { requestOf, requestsOf, settle } from '@testing/server';
import { WorkCategories } from './work-categories';

describe('WorkCategories', () => {
  const options = (department: number, many: number) => [
    {
      wrk_grp_nm: 'Work',
      options: Array.from({ length: many }, (_, i) => ({ optn_nm: `${department}-${i}`, hndlr_tx: 'abc' })),
    },
  ];
  const pendingRequests = () => requestsOf(/fechdata\//);
  const names = () =>
    categories.all.value().flatMap((category) => category.options.map(({ option }) => option.optn_nm));
  const states = () => categories.all.value()[0].options.map(({ figures }) => figures.state());

  let categories: WorkCategories;
  let department: number;
  let figures: string;
  const choose = (id: number) => {
    department = id;
    categories.choose();
    return requestOf(`wf/workMontoring/categories/list/${id}`);
  };

  beforeEach(() => {
    figures = 'fechdata/7';
    const source = { department: () => department, figures: () => figures, failed: '' };
    categories = TestBed.runInInjectionContext(() => new WorkCategories(source));
  });

  it('keeps the latest choice, whichever list comes first', async () => {
    const [first, second] = [choose(1), choose(2)];
    second.flush({ status: 200, data: options(2, 1) });
    first.flush({ status: 200, data: options(1, 1) });
    await settle();
    expect(names()).toEqual(['2-0']);
    expect(pendingRequests().map(({ data }) => data.optn_nm)).toEqual(['2-0']);
  });

  it('a new choice ends what was asked for the earlier one', async () => {
    choose(1).flush({ status: 200, data: options(1, 2) });
    await settle();
    const oldRequests = pendingRequests();
    choose(2);
    expect(oldRequests.map(({ signal }) => signal.aborted)).toEqual([true, true]);
  });

  it('asks a few at a time for the figures, for none twice before all others, and a failed one holds up none', async () => {
    choose(1).flush({ status: 200, data: options(1, 20) });
    const asked: string[] = [];
    for (let batch; await settle(), (batch = pendingRequests()).length;) {
      expect(batch.length).toBeLessThanOrEqual(4);
      // The user opens the screen again before all figures are loaded.
      if (asked.length === 4) {
        for (let times = 0; times < 2; times++) categories.get();
        expect(states()[0]).toBe('loading');
      }
      for (const one of batch) {
        asked.push(one.data.optn_nm);
        if (asked.length === 3) one.error();
        else one.flush({ status: 200, data: [{}] });
      }
    }
    expect(asked).toEqual([...names(), ...names().slice(0, 8)]);
    expect(new Set(states())).toEqual(new Set(['ready']));
  });

  it('four slow answers hold up the others for a few seconds only, and may still come', async () => {
    vi.useFakeTimers();
    choose(1).flush({ status: 200, data: options(1, 6) });
    await vi.advanceTimersByTimeAsync(3900);
    const slow = pendingRequests();
    expect(slow.length).toBe(4);
    await vi.advanceTimersByTimeAsync(200);
    expect(pendingRequests().length).toBe(2);
    slow[0].flush({ status: 200, data: [{ strilized: 5 }] });
    await vi.advanceTimersByTimeAsync(0);
    expect(categories.all.value()[0].options[0].figures.value()).toEqual([{ strilized: 5 }]);
  });

  it('loads what is missing before what has come, after the connection was lost', async () => {
    choose(1).flush({ status: 200, data: options(1, 6) });
    await settle();
    for (const one of pendingRequests()) one.flush({ status: 200, data: [{}] });
    await settle();
    categories.load();
    requestOf('wf/workMontoring/categories/list/1').flush({ status: 200, data: options(1, 6) });
    await settle();
    expect(pendingRequests().map(({ data }) => data.optn_nm)).toEqual(['1-4', '1-5', '1-0', '1-1']);
    expect(new Set(states())).toEqual(new Set(['loading']));
  });

  it('shows no figures of the secretariat before, if another screen has chosen one', async () => {
    choose(1).flush({ status: 200, data: options(1, 1) });
    await settle();
    pendingRequests()[0].flush({ status: 200, data: [{ strilized: 5 }] });
    await settle();
    figures = 'fechdata/8';
    categories.get();
    requestOf('wf/workMontoring/categories/list/1').flush({ status: 200, data: options(1, 1) });
    await settle();
    expect(categories.all.value()[0].options[0].figures.value()).toBeNull();
    expect(pendingRequests()).toHaveLength(1);
  });

  it('keeps the cards of a choice, and their figures until newer ones come', async () => {
    choose(1).flush({ status: 200, data: options(1, 1) });
    await settle();
    pendingRequests()[0].flush({ status: 200, data: [{ strilized: 5 }] });
    await settle();
    const shown = categories.found();
    categories.get();
    requestOf('wf/workMontoring/categories/list/1').flush({ status: 200, data: options(1, 1) });
    await settle();
    expect(pendingRequests().length).toBe(1);
    expect(categories.found()).toBe(shown);
    expect(shown[0].options[0].figures.value()).toEqual([{ strilized: 5 }]);
  });
});
