import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { PagedDirective } from './paged-list.component';

@Component({
  selector: 'app-tickets',
  imports: [PagedDirective],
  template: `
    <div style="height: 600px; overflow-y: scroll">
      <p *appPaged="let ticket of tickets(); height: 50" style="height: 50px; margin: 0">{{ ticket.id }}</p>
    </div>
  `,
})
class TicketsComponent {
  readonly tickets = signal(Array.from({ length: 5000 }, (_, id) => ({ id })));
}

describe('PagedDirective', () => {
  it('builds the rows that are near the screen and keeps the place of all others', async () => {
    const fixture = TestBed.createComponent(TicketsComponent);
    document.body.append(fixture.nativeElement);
    const scroller = fixture.nativeElement.querySelector('div') as HTMLElement;
    const rows = () => [...scroller.querySelectorAll('p')].map(({ textContent }) => Number(textContent));
    await vi.waitFor(() => expect(rows()[0]).toBe(0));
    expect(rows().length).toBeLessThan(100);
    expect(scroller.scrollHeight).toBe(5000 * 50);

    scroller.scrollTop = 4000 * 50;
    await vi.waitFor(() => expect(rows()).toContain(4005));
    expect(rows().length).toBeLessThan(200);

    fixture.componentInstance.tickets.set([{ id: 7 }]);
    await vi.waitFor(() => expect(rows()).toEqual([7]));
  });
});
