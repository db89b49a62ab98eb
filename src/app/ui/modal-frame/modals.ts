import {
  EnvironmentInjector,
  InputSignal,
  Injectable,
  Type,
  createEnvironmentInjector,
  inject,
} from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { NavController } from '@ionic/angular/nav-controller';

/** The inputs of a component, by name. */
type Inputs<C> = {
  [K in keyof C]?: C[K] extends InputSignal<infer Value> ? Value : never;
};

/** Screens that open over another one and may hand something back. */
@Injectable({ providedIn: 'root' })
export class Modals {
  private readonly modals = createEnvironmentInjector([ModalController], inject(EnvironmentInjector)).get(
    ModalController,
  );
  private readonly nav = inject(NavController);

  /** Opens a screen as a card that can be swiped away; gives what it was closed with. */
  async open<C, Result>(component: Type<C>, inputs: Inputs<C> = {}): Promise<Result | undefined> {
    const below = (await this.modals.getTop()) ?? document.querySelector<HTMLElement>('ion-router-outlet');
    const modal = await this.modals.create({
      component,
      componentProps: inputs,
      presentingElement: below ?? undefined,
    });
    await modal.present();
    return (await modal.onWillDismiss<Result>()).data;
  }

  /** Closes the one on top. A screen that its own address has opened leads back instead. */
  async close(result?: unknown) {
    const top = await this.modals.getTop();
    if (top) return top.dismiss(result);
    return (await this.nav.pop()) || this.nav.navigateRoot('/app/tabs/tickets');
  }
}
