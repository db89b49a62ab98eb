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
    categories.clearAndLoad();
    return requestOf(`wf/workMontoring/categories/list/${id}`);
  };

  beforeEach(() => {
    figures = 'fechdata/7';
    const source = { departmentId: () => department, figuresRoute: () => figures, failed: '' };
    categories = TestBed.runInInjectionContext(() => new WorkCategories(source));
  });

  it('shows the categories of the department selected last when the replies arrive in reverse order', async () => {
    const [first, second] = [choose(1), choose(2)];
    second.flush({ status: 200, data: options(2, 1) });
    first.flush({ status: 200, data: options(1, 1) });
    await settle();
    expect(names()).toEqual(['2-0']);
    expect(pendingRequests().map(({ data }) => data.optn_nm)).toEqual(['2-0']);
  });

  it('aborts the pending requests when another department is selected', async () => {
    choose(1).flush({ status: 200, data: options(1, 2) });
    await settle();
    const oldRequests = pendingRequests();
    choose(2);
    expect(oldRequests.map(({ signal }) => signal.aborted)).toEqual([true, true]);
  });

  it('loads the figures with at most 4 requests at a time', async () => {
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

  it('requests the next figures after 4 s when the replies are slow', async () => {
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

  it('loads missing figures before it reloads the others', async () => {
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

  it('clears the figures when the secretariat was changed on another screen', async () => {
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

  it('keeps showing the old figures during a reload', async () => {
    choose(1).flush({ status: 200, data: options(1, 1) });
    await settle();
    pendingRequests()[0].flush({ status: 200, data: [{ strilized: 5 }] });
    await settle();
    const shown = categories.visibleCategories();
    categories.get();
    requestOf('wf/workMontoring/categories/list/1').flush({ status: 200, data: options(1, 1) });
    await settle();
    expect(pendingRequests().length).toBe(1);
    expect(categories.visibleCategories()).toBe(shown);
    expect(shown[0].options[0].figures.value()).toEqual([{ strilized: 5 }]);
  });
});
