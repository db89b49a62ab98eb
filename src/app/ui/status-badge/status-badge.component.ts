import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

export type Tone = 'success' | 'warning' | 'danger' | 'info' | 'plain';

const TONE_BY_STATUS: Record<string, Tone> = {
  closed: 'success',
  repaired: 'success',
  completed: 'success',
  approved: 'success',
  'within sla': 'success',
  low: 'success',
  're-opened': 'warning',
  reopened: 'warning',
  're opened': 'warning',
  medium: 'warning',
  open: 'warning',
  pending: 'warning',
  escalated: 'danger',
  'sla breached': 'danger',
  high: 'danger',
  rejected: 'danger',
  'in-progress': 'info',
  'in progress': 'info',
};

/** A status or priority, with a colour and a shape. */
@Component({
  selector: 'app-status-badge',
  host: { '[class]': 'badgeTone()' },
  imports: [TranslatePipe],
  template: `{{ name() ?? '' | translate }}<ng-content />`,
  styles: `
    :host {
      display: inline-flex;
      align-items: center;
      gap: 6px;
      padding: 2px 10px;
      border-radius: 999px;
      font-size: 0.9375rem;
      font-weight: 600;
      overflow-wrap: break-word;
      color: var(--tone, var(--app-ink-soft));
      background: var(--soft, var(--ion-color-light));
    }
    :host:empty {
      display: none;
    }
    :host::before {
      content: '';
      flex: none;
      width: 9px;
      height: 9px;
      background: currentColor;
      clip-path: var(--shape, inset(3px 0));
    }
    :host(.success) {
      --tone: var(--ion-color-success);
      --soft: var(--app-success-soft);
      --shape: circle();
    }
    :host(.warning) {
      --tone: var(--ion-color-warning);
      --soft: var(--app-warning-soft);
      --shape: polygon(50% 0, 100% 50%, 50% 100%, 0 50%);
    }
    :host(.danger) {
      --tone: var(--ion-color-danger);
      --soft: var(--app-danger-soft);
      --shape: polygon(50% 0, 100% 100%, 0 100%);
    }
    :host(.info) {
      --tone: var(--ion-color-secondary);
      --soft: var(--app-info-soft);
      --shape: inset(0);
    }
  `,
})
export class StatusBadgeComponent {
  readonly name = input<string | null>();
  /** The badge's colour and shape. Default: as in `TONE_BY_STATUS`. */
  readonly tone = input<Tone>();

  protected readonly badgeTone = computed(
    () => this.tone() ?? TONE_BY_STATUS[this.name()?.toLowerCase() ?? ''] ?? 'plain',
  );
}
