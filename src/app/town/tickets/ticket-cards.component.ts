import { Component, computed, inject, input } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { TicketBoard } from './ticket-board';

@Component({
  selector: 'app-ticket-cards',
  imports: [UI_COMPONENTS],
  template: `
    <app-load-note errorText="The numbers could not be loaded." [loadable]="ticketBoard().counts" />
    <app-figure-cards
      [figuresPerLine]="cards().length"
      [figures]="cards()"
      [isLoading]="ticketBoard().counts.isLoading()"
    />
  `,
  styles: `
    app-figure-cards {
      --gap: 3px;
      padding: 8px calc(4px + var(--ion-safe-area-right, 0px)) 8px calc(4px + var(--ion-safe-area-left, 0px));
      background: var(--app-paper);
    }
  `,
})
export class TicketCardsComponent {
  private readonly translations = inject(TranslateService);

  readonly ticketBoard = input.required<TicketBoard>();

  protected readonly cards = computed(() =>
    this.ticketBoard()
      .cards()
      .map((card) => ({ ...card, label: String(this.translations.instant(card.label)) })),
  );
}
