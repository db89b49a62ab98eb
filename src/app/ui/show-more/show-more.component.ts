import { Component, DestroyRef, ElementRef, afterNextRender, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';

/** A button for the next page of a list. Emits `moreRequested` when tapped or scrolled into view. */
@Component({
  selector: 'app-show-more',
  imports: [IonButton],
  template: `
    <ion-button fill="clear" expand="block" [disabled]="isLoading()" (click)="moreRequested.emit()">
      {{ isLoading() ? 'Loading…' : 'Show more' }}
    </ion-button>
  `,
})
export class ShowMoreComponent {
  readonly isLoading = input(false);
  readonly moreRequested = output();

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const observer = new IntersectionObserver(
      ([{ isIntersecting }]) => isIntersecting && this.moreRequested.emit(),
    );
    afterNextRender(() => observer.observe(host));
    inject(DestroyRef).onDestroy(() => observer.disconnect());
  }
}
