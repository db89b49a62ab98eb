import { Component, computed, input } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import chevronForward from '@icons/chevron-forward.svg';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';

addIcons({ chevronForward });

export interface CountCard {
  title: string;
  /** file name in `assets/img`, without the extension */
  pictureName: string;
  /** the total first, then its parts */
  figures: Figure[];
  open?: () => void;
}

/** A card with a picture, a large total and its parts. */
@Component({
  selector: 'app-count-card',
  imports: [UI_COMPONENTS],
  template: `
    <ion-card [button]="!!card().open" (click)="card().open?.()">
      <img alt="" [src]="'assets/img/' + card().pictureName + '.png'" />
      <h2>
        {{ card().title }}
        @if (card().open) {
          <ion-icon name="chevron-forward" aria-hidden="true" />
        }
      </h2>
      <p>
        <strong>{{ card().figures[0].value }}</strong> {{ card().figures[0].label }}
      </p>
      @if (otherFigures().length) {
        <app-figure-cards [figuresPerLine]="2" [figures]="otherFigures()" />
      }
    </ion-card>
  `,
  styles: `
    ion-card {
      padding: 12px 12px 12px 84px;
      color: var(--app-ink);
    }
    img {
      position: absolute;
      top: 14px;
      left: 14px;
      width: 56px;
      height: 56px;
    }
    h2 {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: 8px;
      margin: 0;
      font-size: min(1.0625rem, 1.6rem / var(--app-zoom));
      font-weight: 600;
    }
    p {
      margin: 0;
      font-size: 0.9375rem;
      color: var(--app-ink-soft);
    }
    strong {
      font-size: 1.75rem;
      line-height: 1.25;
      color: var(--app-ink);
    }
    app-figure-cards {
      margin: 8px 0 0 -72px;
      padding-top: 8px;
      border-top: 1px solid var(--app-line);
    }
  `,
})
export class CountCardComponent {
  readonly card = input.required<CountCard>();

  protected readonly otherFigures = computed(() => this.card().figures.slice(1));
}
