import { TestBed } from '@angular/core/testing';
import { Session } from '../../providers/api-service/session';
import { requestOf, requestsOf, settle } from '../../../testing/server';
import { WorkCategories } from './work-categories';

describe('WorkCategories', () => {
  const options = (department: number, many: number) => [
    {
      wrk_grp_nm: 'Work',
      options: Array.from({ length: many }, (_, i) => ({ optn_nm: `${department}-${i}`, hndlr_tx: 'abc' })),
    },
  ];
  const waiting = () => requestsOf(/fechdata\//);
  const names = () =>
    categories.ctgryData.value().flatMap((category) => category.options.map(({ option }) => option.optn_nm));

  let categories: WorkCategories;
  const choose = (id: number) => {
    TestBed.inject(Session).chooseDepartment({ id, name: '' });
    categories.choose();
    return requestOf(`wf/workMontoring/categories/list/${id}`);
  };

  beforeEach(() => {
    TestBed.configureTestingModule({ providers: [WorkCategories] });
    categories = TestBed.inject(WorkCategories);
  });

  it('keeps the latest choice, whichever list comes first', async () => {
    const [first, second] = [choose(1), choose(2)];
    second.flush({ status: 200, data: options(2, 1) });
    first.flush({ status: 200, data: options(1, 1) });
    await settle();
    expect(names()).toEqual(['2-0']);
    expect(waiting().map(({ data }) => data.optn_nm)).toEqual(['2-0']);
  });

  it('a new choice ends what was asked for the earlier one', async () => {
    choose(1).flush({ status: 200, data: options(1, 2) });
    await settle();
    const earlier = waiting();
    choose(2);
    expect(earlier.map(({ signal }) => signal.aborted)).toEqual([true, true]);
  });

  it.each([
    ['the secretariat in use', { svm_id: 7, svm_nm: 'Lake View', svm_qdrn_cd: '21007' }, '7/21007'],
    ['one without a code', { svm_id: 7, svm_nm: 'Lake View' }, '7/'],
    ['all where there is none', null, '0/0'],
  ])('asks for the figures of %s', async (_, svm, address) => {
    TestBed.inject(Session).chooseSvm(svm);
    choose(1).flush({ status: 200, data: options(1, 1) });
    await settle();
    expect(waiting()[0].url).toMatch(new RegExp(`/fechdata/${address}$`));
  });

  it("asks for each option's figures once, a few at a time, and a failed one holds up none", async () => {
    choose(1).flush({ status: 200, data: options(1, 20) });
    const asked: string[] = [];
    for (let batch; await settle(), (batch = waiting()).length;) {
      expect(batch.length).toBeLessThanOrEqual(4);
      categories.get(); // the screen was entered again meanwhile
      for (const one of batch) {
        asked.push(one.data.optn_nm);
        if (asked.length === 3) one.error();
        else one.flush({ status: 200, data: [{}] });
      }
    }
    expect(asked).toEqual(names());
    const states = categories.ctgryData.value()[0].options.map(({ figures }) => figures.state());
    expect(states.filter((state) => state === 'ready').length).toBe(19);
    expect(states[2]).toBe('failed');
  });

  it('keeps the cards of a choice, and their figures until newer ones come', async () => {
    choose(1).flush({ status: 200, data: options(1, 1) });
    await settle();
    waiting()[0].flush({ status: 200, data: [{ strilized: 5 }] });
    await settle();
    const shown = categories.found();
    categories.get();
    requestOf('wf/workMontoring/categories/list/1').flush({ status: 200, data: options(1, 1) });
    await settle();
    expect(waiting().length).toBe(1);
    expect(categories.found()).toBe(shown);
    expect(shown[0].options[0].figures.value()).toEqual([{ strilized: 5 }]);
  });
});
