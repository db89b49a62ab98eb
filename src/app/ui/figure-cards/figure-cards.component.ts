import { Component, booleanAttribute, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TemplateDirective } from '../template.directive';

export interface Figure {
  label: string;
  /** shown as it is; a dash while it isn't known */
  value: number | string | null | undefined;
  /** a second line below the figure */
  note?: string;
  tone?: 'secondary' | 'success' | 'warning' | 'danger';
  tap?: () => void;
  /** whether it takes a whole line */
  wide?: boolean;
  /** of figures that choose what a list shows: whether this one is chosen */
  chosen?: boolean;
}

/** Figures to be read at arm's length, each above its label; a figure shrinks until it fits its column. */
@Component({
  selector: 'app-figure-cards',
  imports: [TemplateDirective, TranslatePipe],
  template: `
    @for (figure of figures(); track $index) {
      @if (figure.tap; as tap) {
        <button
          type="button"
          class="figure"
          [class.wide]="figure.wide"
          [attr.aria-pressed]="figure.chosen"
          (click)="tap()"
        >
          <ng-container [appTemplate]="content" [appTemplateOf]="figure" />
        </button>
      } @else {
        <span class="figure">
          <ng-container [appTemplate]="content" [appTemplateOf]="figure" />
        </span>
      }
    }
    <ng-template #content let-figure>
      <strong [class]="figure.tone" [style.--length]="('' + (figure.value ?? '-')).length">{{
        loading() ? '' : figure.value === undefined ? '–' : figure.value
      }}</strong>
      @if (figure.note) {
        <em [class]="figure.tone">{{ figure.note }}</em>
      }
      <span class="label">{{ translated() ? (figure.label | translate) : figure.label }}</span>
    </ng-template>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(var(--columns), minmax(0, 1fr));
      gap: var(--gap, 8px 4px);
    }
    .figure {
      display: flex;
      flex-direction: column;
      align-items: center;
      padding: 6px var(--padding, 1px);
      border: 1px solid transparent;
      border-radius: var(--radius, 8px);
      container-type: inline-size;
      text-align: center;
      color: var(--app-ink);
      background: none;
    }
    .wide {
      grid-column: 1 / -1;
    }
    button.figure {
      position: relative;
      z-index: 1;
      min-height: 48px;
      border-color: var(--app-line);
      font: inherit;
      background: var(--app-ground);
    }
    button.figure:active,
    button[aria-pressed='true'] {
      background: var(--app-success-soft);
      outline: 2px solid var(--ion-color-primary);
      outline-offset: -2px;
    }
    strong {
      min-height: 1.2em;
      font-size: clamp(0.875rem, calc(160cqi / var(--length)), 1.75rem);
      line-height: 1.2;
      overflow-wrap: anywhere;
    }
    em {
      font-style: normal;
      font-weight: 600;
    }
    em,
    .label {
      font-size: 0.8125rem;
      line-height: 1.3;
    }
    .label {
      max-width: 100%;
      font-size: clamp(min(0.75rem, 12.5px), 15.5cqi, 0.8125rem);
      font-weight: 400;
      color: var(--app-ink-soft);
      white-space: pre-line;
      overflow-wrap: break-word;
    }
    :host(.loading) strong {
      width: 2.5em;
      border-radius: 6px;
      background: var(--app-line);
      animation: breathe 1.2s ease-in-out infinite alternate;
    }
    @keyframes breathe {
      to {
        opacity: 0.4;
      }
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
  host: { '[style.--columns]': 'columns()', '[class.loading]': 'loading()', '[attr.aria-busy]': 'loading()' },
})
export class FigureCardsComponent {
  readonly figures = input.required<readonly Figure[]>();
  readonly columns = input(3);
  /** Labels are texts of the app, shown in the chosen language. */
  readonly translated = input(false, { transform: booleanAttribute });
  /** The labels stand already, the figures are on their way. */
  readonly loading = input(false);
}
