import { Component, input } from '@angular/core';

/** Marks a day, for example as "Present". The `symbol`, such as ✓, helps users who can't tell colours apart. */
export interface Mark {
  label: string;
  symbol: string;
  tone: 'success' | 'warning' | 'danger';
}

export interface MarkedDay {
  text: string;
  mark?: Mark;
  onTap?: () => void;
  isSelected?: boolean;
}

@Component({
  selector: 'app-marked-days',
  template: `
    <p aria-hidden="true">
      @for (mark of legend(); track $index) {
        <span
          ><span class="sign" [class]="mark.tone">{{ mark.symbol }}</span> {{ mark.label }}</span
        >
      }
    </p>
    <ng-content />
    <ol [style.--columns]="daysPerLine()">
      @for (day of days(); track $index) {
        <li [class]="day.mark?.tone" [class.day]="day.text" [attr.aria-hidden]="!day.text || null">
          @if (day.onTap; as tap) {
            <button type="button" [attr.aria-pressed]="!!day.isSelected" (click)="tap()">
              {{ day.text }}
            </button>
          } @else {
            {{ day.text }}
          }
          @if (day.mark; as mark) {
            <small aria-hidden="true">{{ mark.symbol }}</small>
            <span class="app-unseen">{{ mark.label }}</span>
          }
        </li>
      }
    </ol>
  `,
  styles: `
    :host {
      display: block;
    }
    p {
      display: flex;
      flex-wrap: wrap;
      gap: 8px 20px;
      margin: 0 0 12px;
    }
    .sign {
      display: inline-block;
      min-width: 28px;
      padding: 2px 6px;
      border-radius: 6px;
      text-align: center;
      font-weight: 700;
    }
    ol {
      display: grid;
      grid-template-columns: repeat(var(--columns), minmax(0, 1fr));
      gap: 4px;
      margin: 0;
      padding: 0;
      list-style: none;
    }
    li {
      position: relative;
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      min-height: 48px;
      border-radius: 8px;
      text-align: center;
      line-height: 1.2;
      overflow-wrap: anywhere;
    }
    button {
      font-weight: 700;
      color: inherit;
      text-align: center;
    }
    button::after {
      content: '';
      position: absolute;
      inset: 0;
      border-radius: 8px;
    }
    [aria-pressed='true']::after {
      border: 2px solid currentColor;
    }
    .day {
      background: var(--app-paper);
    }
    small {
      font-size: min(0.9375rem, 4.5vw / var(--app-zoom));
      font-weight: 700;
    }
    .success {
      color: var(--ion-color-success);
      background: var(--app-success-soft);
    }
    .warning {
      color: var(--ion-color-warning);
      background: var(--app-warning-soft);
    }
    .danger {
      color: var(--ion-color-danger);
      background: var(--app-danger-soft);
    }
  `,
})
export class MarkedDaysComponent {
  readonly days = input.required<readonly MarkedDay[]>();
  readonly legend = input.required<readonly Mark[]>();
  readonly daysPerLine = input(6);
}
