import { EnvironmentInjector, Injectable, Injector, InputSignal, Type, inject } from '@angular/core';
import { AngularDelegate } from '@ionic/angular/common';
import { modalController } from '@ionic/core/components';
import { Messages } from '@app/providers/messages';
import { Session } from '@app/providers/api-service/session';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { focusHeading } from '@app/providers/focus';
import { CurrentScreen } from '@app/providers/screens/current-screen';
import { reportNotLoaded } from '@app/providers/screens/not-available';
import { Screens } from '@app/providers/screens/screens';
import { rethrowCancelled } from '@app/providers/cancelled';

type Inputs<C> = {
  [K in keyof C]?: C[K] extends InputSignal<infer Value> ? Value : never;
};

/**
 * Opens screens as modals, above the current screen. `open()` returns the result that the modal passes to `close()`.
 * Each modal injects its own instance of this class, so `close()` closes the right one.
 */
@Injectable({ providedIn: 'root' })
export class Modals {
  private readonly overlay = inject(LoadingOverlay);
  private readonly angularDelegate = inject(AngularDelegate);
  private readonly environment = inject(EnvironmentInjector);
  private readonly injector = inject(Injector);
  private readonly currentScreen = inject(CurrentScreen);
  private readonly messages = inject(Messages);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);
  private readonly openScreens = new Set<Type<unknown>>();
  /** The modal that this instance belongs to; undefined outside modals. */
  private readonly modalElement?: HTMLIonModalElement;

  /**
   * Opens a screen as a modal, and returns its result once closed. If the same component is already open, for
   * example after a second tap, returns undefined at once. The code can be loaded on demand:
   *
   *     this.modals.open(import('./map.page').then((m) => m.MapPage), { details: ticket });
   */
  async open<C, Result>(
    screen: Type<C> | Promise<Type<C>>,
    inputs: Inputs<C> = {},
  ): Promise<Result | undefined> {
    const component = await this.loadCode(screen);
    if (!component || this.openScreens.has(component)) return undefined;
    this.openScreens.add(component);
    try {
      return await this.session.cancelIfEnded(this.presentModal<Result>(component, inputs));
    } finally {
      this.openScreens.delete(component);
    }
  }

  /**
   * Closes the modal that calls this. A screen that isn't in a modal goes back instead. With the role 'cancel', asks
   * about unsaved changes first.
   */
  async close(result?: unknown, role?: 'cancel') {
    const open = [...document.querySelectorAll<HTMLIonModalElement>('ion-modal:not(.overlay-hidden)')];
    const above = open.slice(open.indexOf(this.modalElement!) + 1);
    const next = above.findIndex(({ component }) => component);
    for (const sheet of above.slice(0, next < 0 ? undefined : next).toReversed()) await sheet.dismiss();
    return this.modalElement ? this.modalElement.dismiss(result, role) : this.screens.leave();
  }

  private async loadCode<C>(screen: Type<C> | Promise<Type<C>>) {
    try {
      return await this.overlay.showDuring(async () => screen);
    } catch (error) {
      rethrowCancelled(error);
      reportNotLoaded(this.messages);
      return undefined;
    }
  }

  /** Moves the focus to the heading if the button that opened the modal no longer exists. */
  private async focusScreenBelow() {
    focusHeading((await modalController.getTop()) ?? this.currentScreen.element);
  }

  private async presentModal<Result>(component: Type<unknown>, inputs: object): Promise<Result | undefined> {
    const below =
      (await modalController.getTop()) ?? document.querySelector<HTMLElement>('ion-router-outlet');
    const ownInstance: { modalElement?: HTMLIonModalElement } = Object.create(this);
    const providers = [{ provide: Modals, useValue: ownInstance }];
    const injector = Injector.create({ providers, parent: this.injector });
    const modal = await modalController.create({
      delegate: this.angularDelegate.create(this.environment, injector, 'modal'),
      component,
      componentProps: inputs,
      presentingElement: below ?? undefined,
    });
    ownInstance.modalElement = modal;
    // Listen already now: the back button can close the modal while it is still opening.
    const closed = modal.onWillDismiss<Result>();
    modal.onDidDismiss().then(() => setTimeout(() => this.focusScreenBelow()));
    // Without the overlay, a quick second tap would hit the screen below.
    await this.overlay.showDuring(() => modal.present(), { allowsTyping: true, allowsBack: true });
    return (await closed).data;
  }
}
