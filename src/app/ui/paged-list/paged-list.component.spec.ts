import { Component, signal } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { settle, until } from '../../../testing/server';
import { PagedDirective } from './paged-list.component';

@Component({
  selector: 'app-tickets',
  imports: [PagedDirective],
  template: `
    <div style="height: 600px; overflow-y: scroll">
      <p *appPaged="let ticket of tickets(); height: 50" style="margin: 0" [style.height.px]="height">
        {{ ticket.id }}
      </p>
    </div>
  `,
})
class TicketsComponent {
  height = 50;
  readonly tickets = signal(Array.from({ length: 5000 }, (_, id) => ({ id })));
}

describe('PagedDirective', () => {
  let fixture: ComponentFixture<TicketsComponent>;
  let scroller: HTMLElement;
  const rows = () => [...scroller.querySelectorAll('p')].map(({ textContent }) => Number(textContent));

  beforeEach(() => {
    fixture = TestBed.createComponent(TicketsComponent);
    scroller = fixture.nativeElement.querySelector('div');
  });

  it('builds the rows that are near the screen and keeps the place of all others', async () => {
    await until(() => expect(rows()[0]).toBe(0));
    expect(rows().length).toBeLessThan(100);
    expect(scroller.scrollHeight).toBe(5000 * 50);

    scroller.scrollTop = 4000 * 50;
    await until(() => expect(rows()).toContain(4005));
    expect(rows().length).toBeLessThan(200);

    fixture.componentInstance.tickets.set([{ id: 7 }]);
    await until(() => expect(rows()).toEqual([7]));
  });

  it('stays where it was scrolled to', async () => {
    await until(() => expect(rows()[0]).toBe(0));
    scroller.scrollTop = 700;
    await until(() => expect(rows()[0]).toBeGreaterThan(0));
    await settle(100);
    expect(scroller.scrollTop).toBe(700);
  });

  it('fills the screen with rows that are far lower than expected', async () => {
    fixture.componentInstance.height = 5;
    await until(() => expect(rows()).toContain(600 / 5));
  });
});
