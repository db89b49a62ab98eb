import { Component, computed, input, linkedSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Loaded, tells } from '@app/providers/loaded';

/**
 * Stands above figures or a list: says that they are missing or may be out of date, and shows that they are being
 * renewed when that takes long. Of several for the same load on a screen one speaks.
 */
@Component({
  selector: 'app-load-note',
  imports: [IonButton],
  template: `
    @if (speaks()) {
      @if (isRenewing()) {
        <div role="progressbar" aria-label="Loading"></div>
      }
      @if (says(); as text) {
        <p role="status" [class.old]="!loaded().isEmpty()">
          <span>{{ text }}</span>
          <ion-button fill="clear" (click)="loaded().again?.()">Try Again</ion-button>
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
    /* Above a card that can be tapped as a whole. */
    ion-button {
      --padding-start: 8px;
      --padding-end: 8px;
      position: relative;
      z-index: 1;
      margin-inline-start: auto;
    }
    /* Takes no room: what stands there stays where it is. */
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
  readonly loaded = input.required<Loaded<unknown>>();
  /** Said when there is nothing at all, if nothing else says that. */
  readonly missing = input('This could not be loaded.');

  /** Once it has failed it stays said until a load succeeds: the way to try again doesn't move away from a finger. */
  private readonly hasFailed = linkedSignal<string, boolean>({
    source: () => this.loaded().state(),
    computation: (state, before) => (state === 'loading' ? !!before?.value : state === 'failed'),
  });
  protected readonly isRenewing = computed(
    () => !this.loaded().isEmpty() && this.loaded().state() === 'loading',
  );
  protected readonly says = computed(() => {
    if (!this.hasFailed()) return '';
    if (!this.loaded().isEmpty()) return 'This may be out of date.';
    return this.loaded().state() === 'failed' && this.missing() && (this.loaded().why() || this.missing());
  });
  protected readonly speaks = tells(this.loaded);
}
