import { TestBed } from '@angular/core/testing';
import { expectNoRequests, requestOf, until } from '@testing/server';
import { PreviousTicketsComponent } from './previous-tickets.component';

describe('PreviousTicketsComponent', () => {
  const open = async (ctzn_id: unknown) => {
    const tickets = TestBed.createComponent(PreviousTicketsComponent);
    tickets.componentRef.setInput('ticket', { tckt_id: 7, ctzn_id });
    tickets.autoDetectChanges();
    await tickets.whenStable();
    return () => tickets.nativeElement.textContent;
  };

  it.each([undefined, null, 0, ''])('sends no request when the id of the citizen is %j', async (ctzn_id) => {
    const text = await open(ctzn_id);
    expectNoRequests();
    expect(text()).toContain('No Tickets');
  });

  it("lists the citizen's other tickets", async () => {
    const text = await open(3001);
    const request = requestOf('support/grievances/tickets', 'POST');
    expect(request.data).toEqual({ ctzn_id: 3001, tckt_type_id: 2 });
    request.flush({ status: 200, data: [{ tckt_id: 7 }, { tckt_id: 8 }] });
    await until(() => expect(text()).toContain('#8'));
    expect(text()).not.toContain('#7');
  });
});
