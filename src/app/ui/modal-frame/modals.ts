import { InputSignalWithTransform, Injectable, Type, inject } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';

/** The inputs of a component, by name. */
type Inputs<C> = {
  [K in keyof C]?: C[K] extends InputSignalWithTransform<unknown, infer Value> ? Value : never;
};

/** Screens that open over another one and may hand something back. */
@Injectable({ providedIn: 'root' })
export class Modals {
  private readonly modals = inject(ModalController);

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

  /** Closes the one on top. */
  close(result?: unknown) {
    return this.modals.dismiss(result);
  }
}
