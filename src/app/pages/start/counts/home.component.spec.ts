import { TestBed } from '@angular/core/testing';
import { Session } from '@app/providers/api-service/session';
import { Screens } from '@app/providers/screens/screens';
import { enterScreen } from '@testing/screen';
import { requestOf, requestsOf, settle, until } from '@testing/server';
import HomeComponent from './home.component';

describe('HomeComponent', () => {
  const days = [
    { Totalcount: 9, Completedcount: 9, frmtd_dt: '21 Dec', day_nm: 'Monday' },
    { Totalcount: 4, Completedcount: 5, frmtd_dt: '22 Dec', day_nm: 'Tuesday' },
  ];

  async function show(rle_id: number | string) {
    TestBed.inject(Session).storeRecord('UsrDtls', { user: { usr_id: 1, roles: { rle_id } } });
    const opened = vi.spyOn(TestBed.inject(Screens), 'open').mockResolvedValue(true);
    const fixture = TestBed.createComponent(HomeComponent);
    enterScreen(fixture);
    requestOf('wf/user/tasks/counts').flush({ status: 200, data: days });
    await settle();
    await fixture.whenStable();
    const tiles = [
      ...(fixture.nativeElement as HTMLElement).querySelectorAll<HTMLElement>('app-figure-cards button'),
    ];
    return { tiles, opened };
  }

  it("opens today's pending tasks when their figure is tapped", async () => {
    const { tiles, opened } = await show(31);
    expect(tiles.map((tile) => parseInt(tile.textContent!))).toEqual([4, 5, -1]);
    tiles[2].click();
    const tasks = { segment: 3, date: '22 Dec', day: 'Tuesday', data: days[1] };
    expect(opened).toHaveBeenCalledWith(expect.stringMatching(/sanitary\/wflw$/), tasks);
  });

  it('shows an error on each card when all requests fail', async () => {
    const fixture = TestBed.createComponent(HomeComponent);
    enterScreen(fixture);
    const requests = requestsOf(/./);
    for (const [i, request] of requests.entries())
      if (i % 2) request.error();
      else request.flush({ status: 500, message: 'No.' });
    await settle();
    await fixture.whenStable();
    const errors = fixture.nativeElement.textContent.match(/Failed to fetch/g);
    expect([requests.length, errors.length]).toEqual([5, 5]);
    expect(document.querySelector('ion-toast')).toBeNull();
  });

  it('shows the attendance of the collection staff when the reply has status 204', async () => {
    const fixture = TestBed.createComponent(HomeComponent);
    enterScreen(fixture);
    const gates = { perm: [{ slct_in: 1 }], data: [{ scnd_gts: '0', tot_gts: '0' }] };
    requestOf('external/zelt/gates-scan').flush({ status: 200, ...gates });
    const staff = await until(() => requestOf('external/zelt/attendance'));
    staff.flush({ status: 204, data: [{ pr_cnt: 1, tot_cnt: '2' }] });
    const text = () => fixture.nativeElement.textContent.replace(/\s+/g, ' ');
    await until(() => expect(text()).toContain('50.00%'));
    expect(text()).not.toContain('NaN');
  });

  it('opens the reports when a sanitation officer taps the tasks', async () => {
    const { tiles, opened } = await show('5');
    tiles[0].click();
    expect(opened).toHaveBeenCalledWith(expect.stringMatching(/sanitary\/reports$/));
  });
});
