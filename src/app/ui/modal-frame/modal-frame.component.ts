import { Component, ElementRef, afterRenderEffect, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { Cover } from '../../providers/cover';
import { Messages } from '../../providers/api-service/messages';
import { Modals } from './modals';

/**
 * What stands around the content of every modal: its heading and the button that closes it. A toolbar
 * goes below the heading, an `ion-footer` below the content.
 */
@Component({
  selector: 'app-modal-frame',
  imports: [IonButton, IonButtons, IonContent, IonHeader, IonTitle, IonToolbar],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-title
          ><span>{{ heading() }}</span></ion-title
        >
        <ion-buttons slot="end">
          <ion-button (click)="modals.close(result(), 'cancel')">{{ close() }}</ion-button>
        </ion-buttons>
      </ion-toolbar>
      <ng-content select="ion-toolbar" />
    </ion-header>
    <ion-content><ng-content /></ion-content>
    <ng-content select="ion-footer" />
  `,
  styles: `
    :host {
      display: contents;
    }
    /* Long names take a second line. */
    ion-title span {
      display: block;
      font-size: 1.125rem;
      line-height: 1.2;
      white-space: normal;
    }
  `,
})
export class ModalFrameComponent {
  private readonly messages = inject(Messages);
  private readonly covered = inject(Cover).on;
  protected readonly modals = inject(Modals);

  readonly heading = input.required<string>();
  /** The closing button's text. */
  readonly close = input('Close');
  /** What that button hands to the opener. */
  readonly result = input<unknown>();
  /** Whether closing it would lose something that was entered: then the user is asked first. */
  readonly unsaved = input(false);

  constructor() {
    const frame = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterRenderEffect(() => {
      const modal = frame.closest('ion-modal');
      if (!modal) return;
      // The kit reads a dialog's name before there is any content.
      modal.shadowRoot?.querySelector('[role=dialog]')?.setAttribute('aria-label', this.heading());
      modal.canDismiss = !this.unsaved() || ((_, role) => this.mayClose(role));
    });
  }

  /** Only what the user does has a role: a tap, a swipe, the phone's back button. */
  private async mayClose(role?: string) {
    if (!role) return true;
    // What was entered may just be on its way.
    if (this.covered()) return false;
    const discard = await this.messages.confirm(
      'Discard what you entered?',
      'It has not been sent yet.',
      'Discard',
      'Keep editing',
    );
    return !!discard;
  }
}
