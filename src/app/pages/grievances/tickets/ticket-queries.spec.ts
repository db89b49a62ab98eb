import { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Session } from '@app/providers/api-service/session';
import { Screens } from '@app/providers/screens/screens';
import { localDay } from '@app/providers/days';
import { TicketApi } from '@app/town/tickets/ticket-api';
import { GrievanceFilter } from '@app/town/tickets/tickets.records';
import { enterScreen } from '@testing/screen';
import { requestOf, until } from '@testing/server';
import { Modals } from '@app/ui/page/modals';
import EscalatedGrivencesComponent from './escalated-grivences/escalated-grivences.component';
import GrievanceLstPage from './grievance-lst/grievance-lst.page';
import UlbsSvmsListComponent from './ulbs-svms-list/ulbs-svms-list.component';

const NO_FILTER = { tckt_sb_ctgry_id: '', dtFrom: '', dtTo: '' };
const FILTERED = { tckt_sb_ctgry_id: [1011], dtFrom: '2025-01-01', dtTo: '2025-01-31' };
const ALWAYS = { cc_tckt_sts_cd: '', tckt_ctgry_id: '', tckt_src_id: '', wrd_id: '', tckt_type_id: 2 };

const LIST = 'admin/app/e-complaints/gettickets/2';

/** The screens that list tickets, each with the route and body of its request. */
const SCREENS: [
  name: string,
  Type<unknown>,
  rte: string,
  query: (source: number | '' | undefined) => object,
][] = [
  [
    'GrievanceLstPage',
    GrievanceLstPage,
    LIST,
    (source) => ({
      ...ALWAYS,
      public_in: 1,
      tckt_srce_id: source ?? '',
      sprt_usr_id: 13,
      griddata: 11,
      CARD: 0,
      svm_id: 501,
      dept_id: 4,
      date: '',
      escltdIn: 0,
    }),
  ],
  [
    'EscalatedGrivencesComponent',
    EscalatedGrivencesComponent,
    LIST,
    () => ({
      ...ALWAYS,
      public_in: 0,
      sprt_usr_id: 13,
      griddata: 11,
      CARD: 0,
      ctzn_in: false,
      intrnl_in: false,
      date: '',
      escltdIn: 0,
    }),
  ],
  [
    'UlbsSvmsListComponent',
    UlbsSvmsListComponent,
    'admin/app/e-complaints/gettickets',
    (source) => ({
      ...ALWAYS,
      sprt_usr_id: '',
      ulb_id: 51,
      svm_id: 501,
      dprt_id: 4,
      tckt_srce_id: source,
    }),
  ],
];

describe('lists of tickets', () => {
  beforeEach(() => {
    const session = TestBed.inject(Session);
    const lctn = { ulb_id: 51, ulb_nm: 'Nandipura', svm_id: 501, svm_nm: 'Gandhi Nagar' };
    session.storeRecord('UsrDtls', { user: { usr_id: 13, roles: { rle_id: 23, hrchy_id: 2 }, lctn } });
    session.selectDepartment({ id: 4, name: 'Sanitation' });
  });

  it.each(SCREENS)('%s sends the selected filter to the server', async (_, screen, rte, query) => {
    const filters: GrievanceFilter[] = [
      { tckt_sb_ctgry_id: [1011], date1: '2025-01-01', date2: '2025-01-31', tckt_srce_id: 13 },
      { tckt_sb_ctgry_id: '', date1: null, date2: null, tckt_srce_id: '' },
    ];
    vi.spyOn(TestBed.inject(Modals), 'open').mockImplementation(async () => filters.shift() as never);
    const fixture = TestBed.createComponent(screen);
    fixture.autoDetectChanges();
    const nextBody = () => until(() => requestOf(rte, 'POST').data);

    const filter = () => {
      const icons: HTMLIonIconElement[] = [...fixture.nativeElement.querySelectorAll('ion-icon')];
      icons.find(({ name }) => name?.startsWith('funnel'))!.parentElement!.click();
    };

    enterScreen(fixture);
    expect(await nextBody()).toEqual({ ...NO_FILTER, ...query(undefined) });
    filter();
    expect(await nextBody()).toEqual({ ...FILTERED, ...query(13) });
    filter();
    expect(await nextBody()).toEqual({ ...NO_FILTER, ...query('') });
  });

  it.each<[string, Type<unknown>, 0 | 1]>([
    ['GrievanceLstPage', GrievanceLstPage, 1],
    ['EscalatedGrivencesComponent', EscalatedGrivencesComponent, 0],
  ])('%s sends the same request as the arrival check for a new ticket', (_, screen, public_in) => {
    const fixture = TestBed.createComponent(screen);
    enterScreen(fixture);
    const listBody = requestOf(LIST, 'POST').data;
    TestBed.inject(TicketApi).arrivalCheckForNewTicket(public_in, 102).existingIds!();
    const chosen = { tckt_ctgry_id: 102, griddata: 4, dtFrom: localDay(30), dtTo: localDay(-1) };
    const all = public_in ? { dept_id: 0 } : {};
    expect(requestOf(LIST, 'POST').data).toEqual({ ...listBody, ...chosen, ...all });
  });

  it('GrievanceLstPage shows the secretariat that it was opened for', async () => {
    const session = TestBed.inject(Session);
    session.storeRecord('svmData', [{ svm_id: 503, svm_nm: 'Lake View', svm_qdrn_cd: '2100503' }]);
    await TestBed.inject(Screens).open('/app/tabs/grievances', { svm: 503 });
    const fixture = TestBed.createComponent(GrievanceLstPage);
    fixture.autoDetectChanges();
    enterScreen(fixture);
    expect(requestOf(LIST, 'POST').data.svm_id).toBe(503);
    expect(fixture.nativeElement.querySelector('.place').textContent.trim()).toBe('WS - Lake View (2100503)');
  });

  it('UlbsSvmsListComponent loads the open tickets of a commissioner in the tab "My Tickets"', async () => {
    const fixture = TestBed.createComponent(UlbsSvmsListComponent);
    fixture.autoDetectChanges();
    const segment = fixture.nativeElement.querySelector('ion-segment');
    segment.dispatchEvent(new CustomEvent('ionChange', { detail: { value: 'myTickets' } }));
    expect(requestOf(LIST, 'POST').data).toEqual({
      ...NO_FILTER,
      ...ALWAYS,
      public_in: 1,
      tckt_srce_id: '',
      sprt_usr_id: 13,
      griddata: 1,
      CARD: 0,
      svm_id: 501,
      dept_id: 4,
      dsply_usr_id: 13,
    });
  });
});
