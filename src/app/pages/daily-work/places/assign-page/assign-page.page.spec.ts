import { TestBed } from '@angular/core/testing';
import { expectNoRequests, requestOf, settle, tap, until } from '@testing/server';
import { Messages } from '@app/providers/api-service/messages';
import { Screens } from '@app/providers/screens';
import { AssignmentOf } from '../places.records';
import { AssignPagePage } from './assign-page.page';

const DAILY = { schde_id: 1, schde_nm: 'Daily', from: '06:00' };
const DEVI = { usr_id: 11, name: 'Lakshmi Devi' };

describe('AssignPagePage', () => {
  const button = (text: string) => () =>
    [...document.querySelectorAll<HTMLElement>('ion-button')].find((it) => it.textContent.trim() === text);

  async function open(assigned: object, edit_in: AssignmentOf['edit_in']) {
    const data = { wflw_nm: 'Station Bins', wflw_id: 7, ...assigned };
    await TestBed.inject(Screens).open('/task', { data, edit_in } satisfies AssignmentOf);
    const screen = TestBed.createComponent(AssignPagePage);
    screen.autoDetectChanges();
    screen.componentInstance.ionViewWillEnter();
    await settle();
    requestOf('wf/workflows/employes', 'POST').flush({ status: 200, data: [DEVI] });
    requestOf('wf/workflows/schedule').flush({ status: 200, data: [DAILY] });
    if (edit_in) await tap(button('Edit'));
    await until(() => expect(screen.nativeElement.querySelectorAll('app-search-select')).toHaveLength(2));
    return data;
  }

  it.each<[press: string, assigned: object, edit_in: AssignmentOf['edit_in'], says: string]>([
    ['Assign', {}, 0, 'Please select schedule'],
    ['Assign', { schde_id: '1', usr_id: null }, 0, 'Please select employee '],
    ['update', { schde_id: 5, usr_id: 99 }, 1, 'Please select schedule or employee to update '],
  ])('%s with %j sends nothing', async (press, assigned, edit_in, says) => {
    const toast = vi.spyOn(TestBed.inject(Messages), 'toast');
    await open(assigned, edit_in);
    await tap(button(press));
    expect(toast).toHaveBeenCalledWith(says, 3000);
    expectNoRequests();
  });

  it.each<[press: string, assigned: object, edit_in: AssignmentOf['edit_in'], route: string, chosen: object]>(
    [
      ['Assign', { schde_id: 1, usr_id: 11 }, 0, 'assign', { selctdSchdl: DAILY, selctdEmply: DEVI }],
      ['update', { schde_id: 0, usr_id: '11' }, 1, 'update', { selctdEmply: DEVI }],
    ],
  )('%s with %j sends the rows whole', async (press, assigned, edit_in, route, chosen) => {
    const left = vi.spyOn(TestBed.inject(Screens), 'navigateBack').mockResolvedValue(true);
    const data = await open(assigned, edit_in);
    await tap(button(press));
    const sent = await until(() => requestOf(`wf/workflows/${route}/employes`, 'POST'));
    expect(sent.data).toEqual({ data, ...chosen });
    sent.flush({ status: 200 });
    await until(() => expect(left).toHaveBeenCalled());
  });
});
