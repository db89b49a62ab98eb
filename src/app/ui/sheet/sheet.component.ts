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
// The bare element: the kit's Angular wrapper would bring every pipe of the framework into the first load.
defineCustomElement();

/** A bottom sheet as high as its content. Its backdrop and its button close it; drawn by a finger, it comes back. */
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
      (didDismiss)="built.set(false); open.set(false); $event.detail.role === 'backdrop' && closed.emit()"
    >
      <div class="ion-delegate-host ion-page">
        @if (built()) {
          <header>
            <h2>{{ heading() }}</h2>
            <ion-button fill="clear" color="dark" aria-label="Close" (click)="open.set(false); closed.emit()">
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
    /* Only to look at. The kit's own handle is a button that does nothing. */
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
  /** The user has closed it: not the app, which may lead elsewhere or to the login. */
  readonly closed = output();

  /** The content stays until the sheet is out of sight. */
  readonly built = linkedSignal<boolean, boolean>({
    source: this.open,
    computation: (open, before) => open || !!before?.value,
  });
  private readonly modal = viewChild.required<ElementRef<HTMLIonModalElement>>('modal');

  constructor() {
    inject(Router)
      .events.pipe(takeUntilDestroyed())
      .subscribe((event) => {
        // A screen that is left isn't drawn any more: its sheet would stay above the next one.
        if (event instanceof GuardsCheckEnd && event.shouldActivate)
          this.modal().nativeElement.isOpen = false;
      });
  }
}
