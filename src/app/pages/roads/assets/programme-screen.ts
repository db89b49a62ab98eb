import { Directive, signal } from '@angular/core';

/** A screen at its address. Only what stands there is told in time that it comes into sight. */
@Directive()
export abstract class ProgrammeScreen {
  protected readonly entered = signal(0);

  ionViewWillEnter() {
    this.entered.update((times) => times + 1);
  }
}
