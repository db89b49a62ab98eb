import { Component, input } from '@angular/core';
import { FigureCardsComponent } from '@app/ui/figure-cards/figure-cards.component';
import { TicketBoard } from './ticket-board';

/** The count cards of a board; the chosen one's tickets are listed. */
@Component({
  selector: 'app-ticket-cards',
  imports: [FigureCardsComponent],
  template: `<app-figure-cards translated [figures]="of().cards()" />`,
  styles: `
    app-figure-cards {
      --gap: 0px;
      --padding: 0px;
      --radius: 0px;
      /* large letters take a second line */
      grid-template-columns: repeat(auto-fit, minmax(4rem, 1fr));
      background: var(--app-paper);
    }
  `,
})
export class TicketCardsComponent {
  readonly of = input.required<TicketBoard>();
}
