import { Component, computed, input } from '@angular/core';
import { IonIcon } from '../icon';
import { longestWordWidth } from '../longest-word';

export interface Figure {
  label: string;
  /** the formatted figure; undefined is shown as a dash */
  value: number | string | null | undefined;
  note?: string;
  /** an icon before the figure; not shown if `onTap` is set */
  icon?: string;
  tone?: 'secondary' | 'success' | 'warning' | 'danger';
  onTap?: () => void;
  /** a heading above this figure and the following ones */
  groupHeading?: string;
  isWide?: boolean;
  /** whether this figure is the current filter of a list */
  isSelected?: boolean;
}

/** Labels with more characters are shown beside their figures, not below. */
const MAX_LABEL_LENGTH = 29;

/** Large figures above their labels, up to three in a line. Long figures get a smaller font or fewer columns. */
@Component({
  selector: 'app-figure-cards',
  imports: [IonIcon],
  template: `
    @for (figure of figures(); track $index) {
      @let value = isLoading() ? '' : figure.value === undefined ? '–' : figure.value;
      @if (figure.groupHeading) {
        <h3>{{ figure.groupHeading }}</h3>
      }
      @if (figure.onTap; as tap) {
        <button
          type="button"
          class="figure"
          [class.wide]="figure.isWide"
          [attr.aria-pressed]="figure.isSelected"
          (click)="tap()"
        >
          <strong [class]="figure.tone">{{ value }}</strong>
          <em [class]="figure.tone">{{ figure.note }}</em>
          <small>{{ figure.label }}</small>
        </button>
      } @else {
        <span class="figure" [class.wide]="figure.isWide">
          <strong [class]="figure.tone">
            @if (figure.icon) {
              <ion-icon aria-hidden="true" [name]="figure.icon" />
            }
            {{ value }}</strong
          >
          <em [class]="figure.tone">{{ figure.note }}</em>
          <small>{{ figure.label }}</small>
        </span>
      }
    }
  `,
  styles: `
    :host {
      --gap: 4px;
      --share: calc((100% - (var(--columns) - 1) * var(--gap)) / var(--columns) - 0.1px);
      --needs: max(var(--word) * 0.9375rem * var(--app-zoom) + 2px, var(--length) * 0.775rem);
      display: flex;
      flex-wrap: wrap;
      gap: 8px var(--gap);
    }
    /* Breaks lines evenly: four figures into two and two, not three and one. */
    :host(.halved) {
      --one: calc((100% - (var(--columns) - 1) * var(--gap)) / var(--columns) - 0.1px);
      --half: calc((100% - (var(--half-columns) - 1) * var(--gap)) / var(--half-columns) - 0.1px);
      --share: clamp(var(--one), (var(--needs) - var(--one)) * 999, var(--half));
    }
    .figure {
      box-sizing: border-box;
      display: flex;
      flex: 1 1 max(var(--share), min(100%, var(--needs)));
      flex-direction: column;
      align-items: center;
      min-width: 0;
      padding: 6px 0;
      border: 1px solid transparent;
      border-radius: 8px;
      text-align: center;
      color: var(--app-ink);
      background: none;
    }
    .wide,
    h3 {
      flex-basis: 100%;
    }
    h3 {
      margin: 8px 0 0;
      font-size: 1rem;
      font-weight: 700;
      text-align: center;
    }
    button.figure {
      position: relative;
      z-index: 1;
      min-height: 48px;
      border-color: var(--app-line);
      background: var(--app-ground);
    }
    button.figure:active,
    button.figure[aria-pressed='true'] {
      background: var(--app-success-soft);
      outline: 2px solid var(--ion-color-primary);
      outline-offset: -1px;
    }
    strong {
      min-height: 1.2em;
      font-size: clamp(
        1.25rem / var(--app-zoom),
        (100vw - 64px) * 1.6 / var(--columns) / var(--length) / var(--app-zoom),
        1.75rem
      );
      line-height: 1.2;
      overflow-wrap: anywhere;
    }
    ion-icon {
      font-size: 0.8em;
      vertical-align: -0.05em;
    }
    em,
    small {
      max-width: 100%;
      font-size: 0.9375rem;
      font-style: normal;
      line-height: 1.25;
    }
    em {
      font-weight: 600;
    }
    em:empty {
      display: none;
    }
    small {
      font-weight: 400;
      color: var(--app-ink-soft);
      white-space: pre-line;
      overflow-wrap: break-word;
    }
    :host(.lines) {
      --gap: 0px;
      row-gap: 4px;
    }
    :host(.lines) .figure {
      flex: 1 0 100%;
      flex-flow: row wrap;
      align-items: center;
      align-content: center;
      justify-content: end;
      gap: 0 12px;
      padding: 6px 8px;
      text-align: start;
    }
    :host(.lines) small {
      flex: 1 1 45%;
      order: -1;
      white-space: normal;
    }
    :host(.lines) strong {
      font-size: 1.25rem;
    }
    :host(.loading) strong {
      width: 2.5em;
      border-radius: 6px;
      background: var(--app-line);
    }
    .secondary {
      color: var(--ion-color-secondary);
    }
    .success {
      color: var(--ion-color-success);
    }
    .warning {
      color: var(--ion-color-warning);
    }
    .danger {
      color: var(--ion-color-danger);
    }
  `,
  host: {
    '[style.--columns]': 'columnCount()',
    '[style.--word]': 'longestWordWidth()',
    '[style.--length]': 'longestFigureLength()',
    '[style.--half-columns]': 'columnCount() > 4 ? 3 : 2',
    '[class.halved]': 'columnCount() > 3',
    '[class.lines]': 'showsLabelsBeside()',
    '[class.loading]': 'isLoading()',
    '[attr.aria-busy]': 'isLoading()',
  },
})
export class FigureCardsComponent {
  readonly figures = input.required<readonly Figure[]>();
  readonly figuresPerLine = input<number>();
  readonly isLoading = input(false);

  protected readonly columnCount = computed(() => {
    const { length } = this.figures().filter(({ isWide }) => !isWide);
    return this.figuresPerLine() ?? (length === 4 ? 2 : Math.min(length, 3) || 1);
  });
  protected readonly showsLabelsBeside = computed(() =>
    this.figures().some(({ label }) => label.split('\n').some((line) => line.length > MAX_LABEL_LENGTH)),
  );
  /** Number of characters of the longest figure, which sets the font size of all. */
  protected readonly longestFigureLength = computed(() =>
    Math.max(...this.figures().map(({ value }) => `${value ?? '-'}`.length)),
  );
  protected readonly longestWordWidth = computed(() =>
    longestWordWidth(this.figures().map(({ label }) => label)),
  );
}
