import { Component, ElementRef, afterRenderEffect, inject, input, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { map, timer } from 'rxjs';
import { focusedElement, isFocusLost } from '@app/providers/focus';

/** The loading overlay, which lies over the app while the user waits. */
@Component({
  selector: 'app-loading',
  imports: [IonButton, IonSpinner],
  template: `
    <ion-spinner aria-hidden="true" />
    <span role="status" [class.app-unseen]="!text()">{{ text() || 'Loading' }}</span>
    @if (takesLong()) {
      <section>
        <p>This takes long. What you entered stays.</p>
        <ion-button expand="block" (click)="stopped.emit()">Stop waiting</ion-button>
      </section>
    }
  `,
  styles: `
    :host {
      position: fixed;
      inset: 0;
      z-index: 30000;
      display: grid;
      place-content: center;
      justify-items: center;
      gap: 12px;
      background: rgb(255 255 255 / 60%);
      animation: appear 0.15s 0.2s both;
    }
    ion-spinner {
      width: 48px;
      height: 48px;
      color: var(--ion-color-primary);
    }
    span {
      padding: 4px 12px;
      border-radius: var(--app-radius);
      font-weight: 600;
      background: var(--app-paper);
    }
    section {
      margin: 0 16px;
      padding: 16px;
      border: 1px solid var(--app-edge);
      border-radius: var(--app-radius);
      background: var(--app-paper);
    }
    p {
      margin: 0 0 12px;
    }
    @keyframes appear {
      from {
        opacity: 0;
      }
    }
  `,
})
export class LoadingComponent {
  /** Whether to block the keyboard. Taps are always blocked. */
  readonly blocksKeyboard = input(false);
  readonly text = input<string>();
  /** Emits when the user taps "Stop waiting". */
  readonly stopped = output();

  protected readonly takesLong = toSignal(timer(10_000).pipe(map(() => true)));
  private readonly hostElement = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  constructor() {
    afterRenderEffect((onCleanup) => {
      if (this.blocksKeyboard()) onCleanup(this.makeAppInert());
    });
  }

  /** Makes the app below the overlay inert. Returns a function that undoes this. */
  private makeAppInert() {
    const focusedBefore = focusedElement();
    const below = [...this.hostElement.parentElement!.children].filter(
      (it): it is HTMLElement =>
        it instanceof HTMLElement &&
        it !== this.hostElement &&
        !it.inert &&
        !it.matches('ion-alert, ion-toast'),
    );
    for (const it of below) it.inert = true;
    return () => {
      for (const it of below) it.inert = false;
      if (isFocusLost()) focusedBefore?.focus({ preventScroll: true });
    };
  }
}
