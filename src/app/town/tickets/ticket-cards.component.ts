import { Component, computed, inject, input } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { BLOCKS } from '@app/ui/blocks';
import { TicketBoard } from './ticket-board';

@Component({
  selector: 'app-ticket-cards',
  imports: [BLOCKS],
  template: `
    <app-load-note errorText="The numbers could not be loaded." [loadable]="board().counts" />
    <app-figure-cards
      [figuresPerLine]="cards().length"
      [figures]="cards()"
      [isLoading]="board().counts.isLoading()"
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

  readonly board = input.required<TicketBoard>();

  protected readonly cards = computed(() =>
    this.board()
      .cards()
      .map((card) => ({ ...card, label: String(this.translations.instant(card.label)) })),
  );
}
