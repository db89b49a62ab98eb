import { Component, DestroyRef, ElementRef, afterNextRender, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';

/** A button for the next page of a list. Emits `wanted` when tapped or scrolled into view. */
@Component({
  selector: 'app-show-more',
  imports: [IonButton],
  template: `
    <ion-button fill="clear" expand="block" [disabled]="loading()" (click)="wanted.emit()">
      {{ loading() ? 'Loading…' : 'Show more' }}
    </ion-button>
  `,
})
export class ShowMoreComponent {
  readonly loading = input(false);
  readonly wanted = output();

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const observer = new IntersectionObserver(([{ isIntersecting }]) => isIntersecting && this.wanted.emit());
    afterNextRender(() => observer.observe(host));
    inject(DestroyRef).onDestroy(() => observer.disconnect());
  }
}
