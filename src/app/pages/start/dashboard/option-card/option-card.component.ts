import { Component, computed, inject, input } from '@angular/core';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import type { OptionCard } from '../card-lines';
import { integrationNotice } from '../option-cards';
import { CardNavigator } from '../card-navigator';
import type { OptionFigures } from '../work-categories';

/** A sample row, which gives the card its final size while the figures load. */
const SAMPLE_ROWS = [{ wste_typ_id: 1 }];

/** One kind of work on the dashboard, such as "Drain Repairs", with its figures. */
@Component({
  selector: 'app-option-card',
  imports: [UI_COMPONENTS],
  template: `
    <app-card-part
      [attr.whole]="hasTappableFigures() || hasTwoScreens() || isOnlyTitleTappable() ? null : ''"
      [class.reversed]="isInSharedCard() && card()?.isTitleBelow"
      [heading]="optionFigures().option.optn_nm"
      [icon]="isInSharedCard() ? undefined : (card()?.icon ?? 'layers')"
      [loadable]="needsFigures() ? optionFigures().figures : undefined"
      (opened)="open(hasTwoScreens())"
    >
      <div [class.two]="hasTwoScreens()">
        @if (hasTwoScreens()) {
          <button
            type="button"
            [attr.aria-label]="(optionFigures().option.optn_nm ?? '–') + ': figures'"
            (click)="open()"
          ></button>
        }
        @for (line of lines(); track $index) {
          @if (line.heading) {
            <span class="heading">
              @if (line.icon) {
                <ion-icon [name]="line.icon" aria-hidden="true" />
              }
              {{ line.heading }}
            </span>
          }
          @if (line.figures; as figures) {
            <app-figure-cards [class.apart]="line.hasLineAbove" [figures]="figures" [isLoading]="!data()" />
          }
          @if (line.cells; as cells) {
            <span class="cells">
              @for (cell of cells; track $index) {
                <span>{{ cell }}</span>
              }
            </span>
          }
          @if (line.text) {
            <span class="text">{{ line.text }}</span>
          }
        }
      </div>
    </app-card-part>
  `,
  styles: `
    .reversed {
      flex-direction: column-reverse;
      padding-top: 12px;
    }
    div {
      display: grid;
      gap: 6px;
    }
    .two {
      position: relative;
    }
    .two > button {
      position: absolute;
      z-index: 1;
      inset: 0;
    }
    .apart {
      padding-top: 6px;
      border-top: 1px dotted var(--app-edge);
    }
    .heading {
      display: flex;
      align-items: center;
      gap: 8px;
      padding: 0 8px;
      font-weight: 600;
    }
    .heading ion-icon {
      color: var(--ion-color-primary);
    }
    .cells {
      display: grid;
      grid-template-columns: repeat(3, minmax(0, 1fr));
      gap: 4px;
      padding: 6px 0;
      border-top: 1px solid var(--app-line);
      font-weight: 600;
      text-align: center;
    }
    .cells :first-child {
      grid-column: 1 / -1;
      padding: 0 8px;
      font-weight: 400;
      text-align: start;
    }
    .text {
      padding-bottom: 8px;
      text-align: center;
      color: var(--app-ink-soft);
    }
  `,
})
export class OptionCardComponent {
  private readonly cardNavigator = inject(CardNavigator);

  readonly optionFigures = input.required<OptionFigures>();
  /** How to show the figures. Default: only the title is shown. */
  readonly card = input<OptionCard>();
  /** Whether several kinds of work share the card. */
  readonly isInSharedCard = input(false);

  protected readonly hasTwoScreens = computed(
    () => this.isInSharedCard() && this.cardNavigator.hasTwoScreens(this.optionFigures().option),
  );
  private readonly layout = computed(() => (this.isInSharedCard() ? 'sharedCard' : 'ownCard'));
  private readonly lineBuilder = computed(() => this.card()?.[this.layout()]);
  protected readonly isOnlyTitleTappable = computed(() =>
    this.card()?.layoutsWithOnlyTitleTappable?.includes(this.layout()),
  );
  protected readonly needsFigures = computed(
    () => !!this.lineBuilder() && this.lineBuilder() !== integrationNotice,
  );
  protected readonly data = computed(() => this.optionFigures().figures.value());
  protected readonly hasTappableFigures = computed(() =>
    this.lines()?.some(({ figures }) => figures?.some(({ onTap }) => onTap)),
  );
  private readonly isEmpty = computed(() => !this.data() && this.optionFigures().figures.state() === 'ready');
  protected readonly lines = computed(() =>
    (this.needsFigures() && this.isEmpty() ? [] : this.lineBuilder()?.(this.data() ?? SAMPLE_ROWS))?.map(
      (line) => ({
        ...line,
        figures: line.figures?.map(({ opensScreen, ...figure }) => ({
          ...figure,
          onTap: opensScreen ? () => this.open() : undefined,
        })),
      }),
    ),
  );

  protected open(isTitleTap = false) {
    return this.cardNavigator.open(
      { ...this.optionFigures().option, handlerData: this.data() ?? undefined },
      isTitleTap,
    );
  }
}
