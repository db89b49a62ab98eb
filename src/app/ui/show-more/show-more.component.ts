import { Component, DestroyRef, ElementRef, afterNextRender, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';

/** The end of a list that comes page by page: scrolled into sight, or tapped, it asks for the next one. */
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
    const seen = new IntersectionObserver(([{ isIntersecting }]) => isIntersecting && this.wanted.emit());
    afterNextRender(() => seen.observe(host));
    inject(DestroyRef).onDestroy(() => seen.disconnect());
  }
}
