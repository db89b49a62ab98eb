import {
  Component,
  Injector,
  afterNextRender,
  computed,
  inject,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import { ModalFrameComponent } from '../modal-frame/modal-frame.component';

export interface PreviewPhoto {
  url: string;
  caption?: string;
}

/**
 * One photo as large as the screen, and the others below it to choose from. A tap brings it nearer:
 * `modals.open(ImagePreviewComponent, { photos: [{ url }] })`.
 */
@Component({
  selector: 'app-image-preview',
  imports: [ModalFrameComponent],
  templateUrl: './image-preview.component.html',
  styleUrl: './image-preview.component.css',
})
export class ImagePreviewComponent {
  private readonly injector = inject(Injector);

  readonly photos = input<readonly PreviewPhoto[]>([]);
  /** Which one is shown first. */
  readonly start = input(0);
  readonly heading = input('Image Preview');

  protected readonly index = linkedSignal(this.start);
  protected readonly shown = computed(() => this.photos().at(this.index()));
  protected readonly near = signal(false);

  protected show(index: number) {
    this.index.set(index);
    this.near.set(false);
  }

  /** Three times as large, about the point that was tapped. */
  protected zoom({ currentTarget, offsetX, offsetY }: MouseEvent) {
    this.near.set(!this.near());
    const left = offsetX * 2;
    const top = offsetY * 2;
    afterNextRender(() => (currentTarget as Element).scrollTo({ left, top }), { injector: this.injector });
  }
}
