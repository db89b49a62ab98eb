import { Component } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { Session } from '@app/providers/api-service/session';
import { TranslateConfigService } from '@app/providers/translate-config.service';
import { requestOf, requestsOf, until } from '@testing/server';
import { TicketBoard } from './ticket-board';
import { TicketCardsComponent } from './ticket-cards.component';
import { TicketListComponent } from './ticket-list.component';

@Component({
  selector: 'app-screen',
  imports: [TicketCardsComponent, TicketListComponent],
  template: `<app-ticket-cards [ticketBoard]="tickets" /><app-ticket-list
      [ticketBoard]="tickets"
      [search]="search"
    />`,
})
class ScreenComponent {
  search = '';
  readonly tickets = new TicketBoard({
    counts: () => ['counts'],
    list: 'list',
    query: () => ({}),
    failed: 'No list',
  });
}

const ticket = (tckt_id: number, more = {}) => ({ tckt_id, tckt_sts_nm: 'Assigned', ...more });

describe('TicketListComponent', () => {
  let screen: ComponentFixture<ScreenComponent>;
  const texts = (selector: string) =>
    [...screen.nativeElement.querySelectorAll(selector)].map(({ textContent }) => textContent.trim());

  const open = (hrchy_id: number) => {
    TestBed.inject(Session).storeRecord('UsrDtls', { user: { usr_id: 1, roles: { hrchy_id } } });
    screen = TestBed.createComponent(ScreenComponent);
    screen.autoDetectChanges();
    screen.componentInstance.tickets.refresh();
  };

  it.each([
    [1, ['7In Progress', '0Redressed', '0Reopened', '9Registered'], 1],
    [2, ['7In Progress', '0Redressed', '2Escalated', '0Reopened', '9Registered'], 11],
  ])('shows the status cards for a user of hierarchy level %i', async (level, cards, chosen) => {
    open(level);
    expect(requestOf('list', 'POST').data.griddata).toBe(chosen);
    requestOf('counts').flush({
      status: 200,
      data: [{ inprogress: 7, Esclated: 2, total: 9, closed: null }],
    });
    await until(() => expect(texts('app-ticket-cards button')).toEqual(cards));
  });

  it('hides the tickets that the server marks as hidden', async () => {
    open(1);
    const data = [
      { tckt_ctgry_nm: 'Roads', details: [ticket(1), ticket(2, { hide: true })] },
      { tckt_ctgry_nm: 'Drains', details: [ticket(3)], hide: true },
    ];
    requestOf('list', 'POST').flush({ status: 200, data });
    await until(() => expect(texts('.id')).toEqual(['#1']));
    expect(texts('h2')).toEqual(['Roads [2]']);
  });

  it('expands categories with the same name separately', async () => {
    open(1);
    const data = [1, 2].map((id) => ({ tckt_ctgry_nm: null, details: [ticket(id)] }));
    const answer = () => requestOf('list', 'POST').flush({ status: 200, data: structuredClone(data) });
    answer();
    await until(() => expect([texts('.id'), texts('h2').length]).toEqual([['#1'], 2]));
    const turn = (at: number) => screen.nativeElement.querySelectorAll('h2 button')[at].click();
    turn(1);
    await until(() => expect(texts('.id')).toEqual(['#1', '#2']));
    for (const at of [0, 1]) turn(at);
    await until(() => expect(texts('.id')).toEqual([]));
    screen.componentInstance.tickets.refresh();
    data[0].details = [ticket(5), ticket(6)];
    answer();
    await until(() => expect(texts('h2')).toEqual(['Category (NA) [2]', 'Category (NA) [1]']));
    expect(texts('.id')).toEqual([]);
  });

  it('finds tickets by their translated status', async () => {
    open(1);
    const details = [ticket(1), ticket(2, { tckt_sts_nm: 'Closed' })];
    requestOf('list', 'POST').flush({ status: 200, data: [{ tckt_ctgry_nm: 'Roads', details }] });
    const search = (text: string) => {
      screen.componentInstance.search = text;
      screen.changeDetectorRef.markForCheck();
    };
    await until(() => expect(texts('.id')).toEqual(['#1', '#2']));
    search('closed');
    await until(() => expect(texts('.id')).toEqual(['#2']));
    TestBed.inject(TranslateService).setTranslation('te', { Closed: 'ముగిసింది' });
    TestBed.inject(TranslateConfigService).setLanguage('te');
    search('ముగిసింది');
    await until(() => expect(texts('.id')).toEqual(['#2']));
    TestBed.inject(TranslateConfigService).setLanguage('en');
  });

  const tapRedressed = async () => {
    for (const request of requestsOf('counts')) request.flush({ status: 200, data: [{}] });
    const card = () => screen.nativeElement.querySelectorAll('app-ticket-cards button')[1];
    await until(() => card().click());
  };

  it('shows the list of the card tapped last when replies arrive out of order', async () => {
    open(1);
    const early = requestOf('list', 'POST');
    await tapRedressed();
    requestOf('list', 'POST').flush({ status: 200, data: [{ details: [ticket(2)] }] });
    early.flush({ status: 200, data: [{ details: [ticket(1)] }] });
    await until(() => expect(texts('.id')).toEqual(['#2']));
  });

  it('expands the category of a ticket that a search finds', async () => {
    open(1);
    const data = [
      { tckt_ctgry_nm: 'null', details: [ticket(1), ticket(2)] },
      { tckt_ctgry_nm: 'Drains', details: [ticket(3, { sla_brcd_in: '1' }), ticket(4)] },
    ];
    requestOf('list', 'POST').flush({ status: 200, data });
    await until(() => expect(texts('.id')).toEqual(['#1', '#2']));
    await until(() => expect(texts('h2')).toEqual(['Category (NA) [2]', 'Drains [2]']));

    screen.componentInstance.search = '3';
    screen.changeDetectorRef.markForCheck();
    await until(() => expect(texts('.id')).toEqual(['#3']));
    expect(texts('h2')).toEqual(['Drains [2]']);
    expect(texts('app-status-badge')).toEqual(['Assigned(SLA breached)']);
  });

  it('keeps categories expanded when the list reloads', async () => {
    open(1);
    const data = ['Roads', 'Drains'].map((tckt_ctgry_nm, i) => ({ tckt_ctgry_nm, details: [ticket(i)] }));
    const answer = () => requestOf('list', 'POST').flush({ status: 200, data: structuredClone(data) });
    answer();
    await until(() => expect(texts('.id')).toEqual(['#0']));
    await until(() => expect(texts('h2')).toHaveLength(2));
    for (const heading of screen.nativeElement.querySelectorAll('h2 button')) heading.click();
    await until(() => expect(texts('.id')).toEqual(['#1']));

    screen.componentInstance.tickets.refresh();
    await screen.whenStable();
    expect(texts('.id')).toEqual(['#1']);
    data[1].details = [ticket(5)];
    answer();
    await until(() => expect(texts('.id')).toEqual(['#5']));

    await tapRedressed();
    await until(() => expect(texts('.id')).toEqual([]));
    answer();
    await until(() => expect(texts('.id')).toEqual(['#0']));
  });
});
