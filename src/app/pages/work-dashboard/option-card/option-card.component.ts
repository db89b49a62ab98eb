import { Component, computed, inject, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Figure, FigureCardsComponent } from '../../../ui/figure-cards/figure-cards.component';
import type { CardBody, CardFigure } from '../card-lines';
import { TemplateDirective } from '../../../ui/template.directive';
import { NotLoadedComponent } from '../not-loaded/not-loaded.component';
import { OptionScreens } from '../option-screens';
import type { OptionFigures } from '../work-categories';
import type { WorkOption } from '../work-dashboard.records';

/** Stands for figures that are on their way, so that the card has its size already. */
const SHAPE = [{ wste_typ_id: 1 }];

/** What a card shows below an option's title: its figures, once they have come, or that they didn't. */
@Component({
  selector: 'app-option-card',
  imports: [FigureCardsComponent, IonIcon, NotLoadedComponent, TemplateDirective],
  templateUrl: './option-card.component.html',
  styleUrl: './option-card.component.css',
})
export class OptionCardComponent {
  protected readonly screens = inject(OptionScreens);

  readonly of = input.required<OptionFigures>();
  readonly body = input.required<CardBody | undefined>();
  readonly again = output();

  private readonly data = computed(() => this.of().figures.value());
  protected readonly isReady = computed(() => !!this.data() || !!this.body()?.needsNoData);
  protected readonly isLoading = computed(() => !this.isReady() && this.of().figures.state() !== 'failed');

  protected readonly lines = computed(() =>
    this.body()
      ?.lines(this.data() ?? SHAPE)
      .map((line) => ({ ...line, figures: line.figures?.map((figure) => this.withTap(figure)) })),
  );

  private withTap({ opens, ...figure }: CardFigure): Figure {
    return { ...figure, tap: opens && this.isReady() ? () => this.screens.open(this.record()) : undefined };
  }

  /** The option as its screen takes it over. */
  protected record(): WorkOption {
    return { ...this.of().option, handlerData: this.data() };
  }
}
