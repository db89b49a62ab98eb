import { Component, inject, input, output } from '@angular/core';
import { IonCard } from '@ionic/angular/ion-card';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronForward, layers } from 'ionicons/icons';
import { OPTION_CARDS } from '../option-cards';
import { OptionCardComponent } from '../option-card/option-card.component';
import { OptionScreens } from '../option-screens';
import type { CategoryFigures, OptionFigures } from '../work-categories';

addIcons({ chevronForward, layers });

/** A kind of work: one card for its only option, or one that holds them all. */
@Component({
  selector: 'app-category-card',
  imports: [IonCard, IonIcon, OptionCardComponent],
  templateUrl: './category-card.component.html',
  styleUrl: './category-card.component.css',
})
export class CategoryCardComponent {
  private readonly screens = inject(OptionScreens);

  readonly category = input.required<CategoryFigures>();
  readonly cards = input(OPTION_CARDS);
  /** Without pictures, and without the names of options that stand together. */
  readonly plain = input(false);
  readonly again = output<OptionFigures>();

  protected goto({ option, figures }: OptionFigures) {
    this.screens.goto({ ...option, handlerData: figures.value() });
  }
}
