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
  largeCaption?: string;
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
  readonly startIndex = input(0);
  readonly heading = input('Image Preview');

  protected readonly index = linkedSignal(this.startIndex);
  protected readonly isZoomedIn = linkedSignal({ source: this.index, computation: () => false });

  constructor() {
    // Scrolls to the current photo as soon as the photos have a size.
    const resizeObserver = new ResizeObserver(() => this.scrollToPhoto(this.index()));
    afterNextRender(() => resizeObserver.observe(this.slides().nativeElement));
    inject(DestroyRef).onDestroy(() => resizeObserver.disconnect());
  }

  protected scrollToPhoto(index: number) {
    const slides = this.slides().nativeElement;
    slides.scrollTo({ left: index * slides.clientWidth });
  }

  protected visibleIndex({ scrollLeft, clientWidth }: HTMLElement): number {
    return Math.round(scrollLeft / clientWidth);
  }

  /** Zooms in on the tapped point, or out again. */
  protected toggleZoom({ currentTarget, offsetX, offsetY }: MouseEvent) {
    this.isZoomedIn.set(!this.isZoomedIn());
    const left = offsetX * 2;
    const top = offsetY * 2;
    afterNextRender(() => (currentTarget as Element).scrollTo({ left, top }), { injector: this.injector });
  }
}
