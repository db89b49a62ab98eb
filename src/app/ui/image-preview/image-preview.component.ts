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
  /** the screen's heading while this photo is shown */
  title?: string;
  caption?: string;
  /** the text below the enlarged photo. Default: the `caption` */
  large?: string;
}

/** A modal with large photos: `modals.open(ImagePreviewComponent, { photos: [{ url }] })`. */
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
  /** Index of the photo that is shown first. */
  readonly start = input(0);
  readonly heading = input('Image Preview');

  protected readonly index = linkedSignal(this.start);
  protected readonly near = linkedSignal({ source: this.index, computation: () => false });

  constructor() {
    // Scrolls to the current photo as soon as the photos have a size.
    const resizeObserver = new ResizeObserver(() => this.show(this.index()));
    afterNextRender(() => resizeObserver.observe(this.slides().nativeElement));
    inject(DestroyRef).onDestroy(() => resizeObserver.disconnect());
  }

  protected show(index: number) {
    const slides = this.slides().nativeElement;
    slides.scrollTo({ left: index * slides.clientWidth });
  }

  protected shownBy({ scrollLeft, clientWidth }: HTMLElement): number {
    return Math.round(scrollLeft / clientWidth);
  }

  /** Zooms in on the tapped point, or out again. */
  protected zoom({ currentTarget, offsetX, offsetY }: MouseEvent) {
    this.near.set(!this.near());
    const left = offsetX * 2;
    const top = offsetY * 2;
    afterNextRender(() => (currentTarget as Element).scrollTo({ left, top }), { injector: this.injector });
  }
}
