import {
  CUSTOM_ELEMENTS_SCHEMA,
  Component,
  ElementRef,
  inject,
  input,
  linkedSignal,
  model,
  output,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { GuardsCheckEnd, Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@app/ui/icon';
import { defineCustomElement } from '@ionic/core/components/ion-modal.js';
import { addIcons } from '@app/providers/icons';
import close from '@icons/close.svg';

addIcons({ close });
// Use the UI kit's plain element: its Angular wrapper would make the app larger.
defineCustomElement();

/** A bottom sheet, as high as its content. A tap beside it closes it. */
@Component({
  selector: 'app-sheet',
  imports: [IonButton, IonIcon],
  host: { '[class.open]': 'open()' },
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  template: `
    <ion-modal
      #modal
      class="overlay-hidden"
      [attr.aria-label]="heading()"
      [breakpoints]="[1]"
      [initialBreakpoint]="1"
      [handle]="false"
      [isOpen]="open()"
      (didDismiss)="
        isRendered.set(false); open.set(false); $event.detail.role === 'backdrop' && closedByUser.emit()
      "
    >
      <div class="ion-delegate-host ion-page">
        @if (isRendered()) {
          <header>
            <h2>{{ heading() }}</h2>
            <ion-button
              fill="clear"
              color="dark"
              aria-label="Close"
              (click)="open.set(false); closedByUser.emit()"
            >
              <ion-icon slot="icon-only" name="close" aria-hidden="true" />
            </ion-button>
          </header>
          <div class="content ion-content-scroll-host"><ng-content /></div>
        }
      </div>
    </ion-modal>
  `,
  styles: `
    ion-modal {
      --height: auto;
      --max-height: 90%;
      --backdrop-opacity: 0.4;
      --background: var(--app-paper);
    }
    .ion-page {
      padding-inline: env(safe-area-inset-left) env(safe-area-inset-right);
    }
    header {
      display: flex;
      align-items: center;
      justify-content: space-between;
      padding: 12px 8px 0 16px;
    }
    /* A decorative handle. The UI kit's own is a button, which would do nothing here. */
    header::before {
      position: absolute;
      top: 6px;
      left: calc(50% - 18px);
      width: 36px;
      height: 5px;
      border-radius: 3px;
      background: var(--app-line);
      content: '';
    }
    h2 {
      margin: 0;
      font-size: 1.125rem;
      font-weight: 700;
    }
    .content {
      overflow-y: auto;
      padding: 0 16px calc(16px + var(--ion-safe-area-bottom, 0px));
    }
  `,
})
export class SheetComponent {
  readonly heading = input.required<string>();
  readonly open = model(false);
  /** Emits when the user closes the sheet, but not when the app does. */
  readonly closedByUser = output();

  /** Whether the content is rendered. It stays until the closing animation has ended. */
  readonly isRendered = linkedSignal<boolean, boolean>({
    source: this.open,
    computation: (open, previous) => open || !!previous?.value,
  });
  private readonly modal = viewChild.required<ElementRef<HTMLIonModalElement>>('modal');

  constructor() {
    inject(Router)
      .events.pipe(takeUntilDestroyed())
      .subscribe((event) => {
        // Close the sheet here: Angular doesn't update a screen that the user has left.
        if (event instanceof GuardsCheckEnd && event.shouldActivate)
          this.modal().nativeElement.isOpen = false;
      });
  }
}
