import { Component, input } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import layers from '@icons/layers.svg';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { OPTION_CARDS } from '../option-cards';
import { OptionCardComponent } from '../option-card/option-card.component';
import type { CategoryFigures } from '../work-categories';

addIcons({ layers });

@Component({
  selector: 'app-category-card',
  imports: [UI_COMPONENTS, OptionCardComponent],
  template: `
    @let options = category().options;
    @if (options.length) {
      <ion-card>
        @if (options.length > 1) {
          <h2>
            <ion-icon
              [name]="category().name === 'Kavelo Canteen' ? 'restaurant' : 'layers'"
              aria-hidden="true"
            />
            {{ category().name }}
          </h2>
        }
        @for (item of options; track item.figures) {
          <app-option-card
            [optionFigures]="item"
            [card]="cards()[item.option.hndlr_tx]"
            [isInSharedCard]="options.length > 1"
          />
        }
      </ion-card>
    }
  `,
  styles: `
    h2 {
      display: flex;
      align-items: center;
      gap: 12px;
      margin: 0;
      padding: 12px 16px;
      font-size: 1.0625rem;
      font-weight: 700;
    }
    h2 ion-icon {
      font-size: 1.375rem;
      color: var(--ion-color-primary);
    }
    h2 ~ app-option-card {
      display: block;
      border-top: 1px solid var(--app-line);
    }
  `,
})
export class CategoryCardComponent {
  readonly category = input.required<CategoryFigures>();
  readonly cards = input(OPTION_CARDS);
}
