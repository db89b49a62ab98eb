import { Component, computed, input, linkedSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Loadable, shouldReportError } from '@app/providers/loadable';

/**
 * A note that data couldn't be loaded or may be out of date, with a button to retry. Of several notes on the same data,
 * only one is shown.
 */
@Component({
  selector: 'app-load-note',
  imports: [IonButton],
  template: `
    @if (showsNote()) {
      @if (isReloading()) {
        <div role="progressbar" aria-label="Loading"></div>
      }
      @if (message(); as text) {
        <p role="status" [class.old]="!loadable().isEmpty()">
          <span>{{ text }}</span>
          <ion-button fill="clear" (click)="loadable().reload?.()">Try Again</ion-button>
        </p>
      }
    }
  `,
  styles: `
    :host {
      display: contents;
    }
    p {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 0 8px;
      margin: 0;
      padding: 0 4px 0 16px;
      font-size: 1rem;
    }
    .old {
      background: var(--app-warning-soft);
    }
    span {
      flex: 1 1 9rem;
    }
    /* "Try Again" must lie above the invisible button that covers some cards. */
    ion-button {
      --padding-start: 8px;
      --padding-end: 8px;
      position: relative;
      z-index: 1;
      margin-inline-start: auto;
    }
    /* The progress bar. It takes up no space, so that nothing moves. */
    div {
      position: sticky;
      z-index: 2;
      top: 0;
      height: 4px;
      margin-bottom: -4px;
      background: linear-gradient(90deg, transparent, var(--ion-color-secondary), transparent) 0 0 / 50% 100%;
      visibility: hidden;
      animation:
        run 1.2s linear 1s infinite,
        appear 0s 1s forwards;
    }
    @keyframes run {
      from {
        background-position: -100% 0;
      }
      to {
        background-position: 200% 0;
      }
    }
    @keyframes appear {
      to {
        visibility: visible;
      }
    }
  `,
})
export class LoadNoteComponent {
  readonly loadable = input.required<Loadable<unknown>>();
  /** The default error message. Use `''` if another element shows the error. */
  readonly errorText = input('This could not be loaded.');

  /** Stays true during a retry, so that the note "This may be out of date" doesn't disappear. */
  private readonly hasFailed = linkedSignal<string, boolean>({
    source: () => this.loadable().state(),
    computation: (state, previous) => (state === 'loading' ? !!previous?.value : state === 'failed'),
  });
  protected readonly isReloading = computed(
    () => !this.loadable().isEmpty() && this.loadable().state() === 'loading',
  );
  protected readonly message = computed(() => {
    if (!this.hasFailed()) return '';
    if (!this.loadable().isEmpty()) return 'This may be out of date.';
    return (
      this.loadable().state() === 'failed' &&
      this.errorText() &&
      (this.loadable().error() || this.errorText())
    );
  });
  protected readonly showsNote = shouldReportError(this.loadable);
}
