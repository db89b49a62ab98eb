import { DestroyRef, Directive, ElementRef, computed, inject, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, merge, take } from 'rxjs';
import { fullUrl } from '@app/providers/file-urls';
import { dataLoaded$ } from '@app/providers/loadable';
import { NetworkCheckService } from '@app/providers/network-check.service';

/** Returns a placeholder image: the outline of a photo, with SVG `shapes` over it. */
const createPlaceholder = (shapes: string) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64" width="64" height="64"><path fill="#d3dad7" d="M0 0h64v64H0z"/><path fill="none" stroke="#4b5753" stroke-width="2" stroke-linejoin="round" stroke-linecap="round" d="M22 25h20v14H22zM22 36l6-5 5 4 3-3 6 5"/>${shapes}</svg>`,
  )}`;
const NO_PHOTO_IMAGE = createPlaceholder(
  '<path stroke="#4b5753" stroke-width="2" stroke-linecap="round" d="M20 20l24 24"/>',
);
const FAILED_PHOTO_IMAGE = createPlaceholder(
  '<circle cx="43" cy="40" r="9" fill="#d3dad7"/><path fill="none" stroke="#4b5753" stroke-width="2" stroke-linejoin="round" stroke-linecap="round" d="M48 37a6 6 0 1 0 1 4M49 33v4h-4"/>',
);

/** Shows a photo or a placeholder. Retries a failed photo when another request succeeds or the network is back. */
@Directive({
  selector: 'img[appPhoto]',
  host: { '[src]': 'fullUrl()', '(error)': 'showPlaceholder()' },
})
export class PhotoDirective {
  private readonly destroyRef = inject(DestroyRef);
  private readonly network = inject(NetworkCheckService);
  private readonly photo = inject<ElementRef<HTMLImageElement>>(ElementRef).nativeElement;

  readonly src = input.required<string | null | undefined>();

  protected readonly fullUrl = computed(() => fullUrl(this.src()));

  protected showPlaceholder() {
    const url = this.fullUrl();
    this.photo.src = url ? FAILED_PHOTO_IMAGE : NO_PHOTO_IMAGE;
    if (!url) return;
    merge(dataLoaded$, this.network.networkStatus.pipe(filter(Boolean)))
      .pipe(take(1), takeUntilDestroyed(this.destroyRef))
      .subscribe(() => {
        if (this.photo.src === FAILED_PHOTO_IMAGE) this.photo.src = this.fullUrl();
      });
  }
}
