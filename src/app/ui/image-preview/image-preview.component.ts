import {
  Component,
  DestroyRef,
  ElementRef,
  Injector,
  afterNextRender,
  inject,
  input,
  linkedSignal,
  viewChild,
} from '@angular/core';
import { PageComponent } from '../page/page.component';
import { PhotoDirective } from './photo.directive';

export interface PreviewPhoto {
  url: string;
  /** the heading while it is shown */
  title?: string;
  /** what else is known of it, such as its date */
  caption?: string;
  /** said in place of that while it is large */
  large?: string;
}

/**
 * Photos as large as the screen, to swipe through or to choose from below. A tap brings one nearer:
 * `modals.open(ImagePreviewComponent, { photos: [{ url }] })`.
 */
@Component({
  selector: 'app-image-preview',
  imports: [PageComponent, PhotoDirective],
  templateUrl: './image-preview.component.html',
  styleUrl: './image-preview.component.css',
})
export class ImagePreviewComponent {
  private readonly injector = inject(Injector);
  private readonly slides = viewChild.required<ElementRef<HTMLElement>>('slides');

  readonly photos = input<readonly PreviewPhoto[]>([]);
  /** Which one is shown first. */
  readonly start = input(0);
  readonly heading = input('Image Preview');

  protected readonly index = linkedSignal(this.start);
  protected readonly near = linkedSignal({ source: this.index, computation: () => false });

  constructor() {
    // Nothing can be scrolled before it has a size.
    const sized = new ResizeObserver(() => this.show(this.index()));
    afterNextRender(() => sized.observe(this.slides().nativeElement));
    inject(DestroyRef).onDestroy(() => sized.disconnect());
  }

  protected show(index: number) {
    const slides = this.slides().nativeElement;
    slides.scrollTo({ left: index * slides.clientWidth });
  }

  protected shownBy({ scrollLeft, clientWidth }: HTMLElement): number {
    return Math.round(scrollLeft / clientWidth);
  }

  /** Three times as large, about the point that was tapped. */
  protected zoom({ currentTarget, offsetX, offsetY }: MouseEvent) {
    this.near.set(!this.near());
    const left = offsetX * 2;
    const top = offsetY * 2;
    afterNextRender(() => (currentTarget as Element).scrollTo({ left, top }), { injector: this.injector });
  }
}
