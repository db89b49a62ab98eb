import { EnvironmentInjector, Injectable, Injector, InputSignal, Type, inject } from '@angular/core';
import { AngularDelegate } from '@ionic/angular/common';
import { modalController } from '@ionic/core/components';
import { Messages } from '@app/providers/messages';
import { Session } from '@app/providers/api-service/session';
import { Cover } from '@app/providers/cover';
import { focusHeading } from '@app/providers/focus';
import { InSight } from '@app/providers/screens/in-sight';
import { notLoaded } from '@app/providers/screens/not-available';
import { Screens } from '@app/providers/screens/screens';
import { unlessStopped } from '@app/providers/stopped';

/** The inputs of a component, by name. */
type Inputs<C> = {
  [K in keyof C]?: C[K] extends InputSignal<infer Value> ? Value : never;
};

/**
 * Screens that open over another one and may hand something back. Until their part of the UI kit has come, they
 * wait.
 */
@Injectable({ providedIn: 'root' })
export class Modals {
  private readonly cover = inject(Cover);
  private readonly delegate = inject(AngularDelegate);
  private readonly environment = inject(EnvironmentInjector);
  private readonly injector = inject(Injector);
  private readonly inSight = inject(InSight);
  private readonly messages = inject(Messages);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);
  private readonly shown = new Set<Type<unknown>>();
  /** What the screen stands in that has injected this; none for one at its own address. */
  private readonly window?: HTMLIonModalElement;

  /**
   * Opens a screen as a card that can be swiped away; gives what it was closed with. While it is open, it
   * isn't opened again: a second tap does nothing. Its code may still be on its way:
   *
   *     this.modals.open(import('./map.page').then((m) => m.MapPage), { lat, lng });
   */
  async open<C, Result>(
    screen: Type<C> | Promise<Type<C>>,
    inputs: Inputs<C> = {},
  ): Promise<Result | undefined> {
    const component = await this.codeOf(screen);
    if (!component || this.shown.has(component)) return undefined;
    this.shown.add(component);
    try {
      return await this.session.within(this.present<Result>(component, inputs));
    } finally {
      this.shown.delete(component);
    }
  }

  /**
   * Closes the screen that calls this, whatever has opened above it. One that its own address has opened leads back
   * instead. Given up by the user, a form asks first whether what was entered may be lost.
   */
  async close(result?: unknown, role?: 'cancel') {
    const open = [...document.querySelectorAll<HTMLIonModalElement>('ion-modal:not(.overlay-hidden)')];
    const above = open.slice(open.indexOf(this.window!) + 1);
    const next = above.findIndex(({ component }) => component);
    // Its sheets go with it.
    for (const sheet of above.slice(0, next < 0 ? undefined : next).toReversed()) await sheet.dismiss();
    return this.window ? this.window.dismiss(result, role) : this.screens.leave();
  }

  private async codeOf<C>(screen: Type<C> | Promise<Type<C>>) {
    try {
      return await this.cover.over(async () => screen);
    } catch (error) {
      unlessStopped(error);
      notLoaded(this.messages);
      return undefined;
    }
  }

  /** The kit leads back to what has opened the window. When that is gone, a screen reader begins at the heading. */
  private async focusBehind() {
    focusHeading((await modalController.getTop()) ?? this.inSight.element);
  }

  private async present<Result>(component: Type<unknown>, inputs: object): Promise<Result | undefined> {
    const below =
      (await modalController.getTop()) ?? document.querySelector<HTMLElement>('ion-router-outlet');
    const own: { window?: HTMLIonModalElement } = Object.create(this);
    const providers = [{ provide: Modals, useValue: own }];
    const injector = Injector.create({ providers, parent: this.injector });
    const modal = await modalController.create({
      delegate: this.delegate.create(this.environment, injector, 'modal'),
      component,
      componentProps: inputs,
      presentingElement: below ?? undefined,
    });
    own.window = modal;
    // The way back may close it while it only opens.
    const closed = modal.onWillDismiss<Result>();
    modal.onDidDismiss().then(() => setTimeout(() => this.focusBehind()));
    // A quick tap would still reach what lies below.
    await this.cover.over(() => modal.present(), { types: true, opens: true });
    return (await closed).data;
  }
}
