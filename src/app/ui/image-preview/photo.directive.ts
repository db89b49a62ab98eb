import { DestroyRef, Directive, ElementRef, computed, inject, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, merge, take } from 'rxjs';
import { atServer } from '@app/providers/at-server';
import { loads } from '@app/providers/loadable';
import { NetworkCheckService } from '@app/providers/network-check.service';

/** Returns a placeholder image: the outline of a photo, with SVG `shapes` over it. */
const placeholder = (shapes: string) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64" width="64" height="64"><path fill="#d3dad7" d="M0 0h64v64H0z"/><path fill="none" stroke="#4b5753" stroke-width="2" stroke-linejoin="round" stroke-linecap="round" d="M22 25h20v14H22zM22 36l6-5 5 4 3-3 6 5"/>${shapes}</svg>`,
  )}`;
const NO_PHOTO = placeholder(
  '<path stroke="#4b5753" stroke-width="2" stroke-linecap="round" d="M20 20l24 24"/>',
);
const NOT_LOADED = placeholder(
  '<circle cx="43" cy="40" r="9" fill="#d3dad7"/><path fill="none" stroke="#4b5753" stroke-width="2" stroke-linejoin="round" stroke-linecap="round" d="M48 37a6 6 0 1 0 1 4M49 33v4h-4"/>',
);

/** Shows a photo or a placeholder. Retries a failed photo when another request succeeds or the network is back. */
@Directive({
  selector: 'img[appPhoto]',
  host: { '[src]': 'address()', '(error)': 'showSign()' },
})
export class PhotoDirective {
  private readonly life = inject(DestroyRef);
  private readonly network = inject(NetworkCheckService);
  private readonly photo = inject<ElementRef<HTMLImageElement>>(ElementRef).nativeElement;

  readonly src = input.required<string | null | undefined>();

  protected readonly address = computed(() => atServer(this.src()));

  protected showSign() {
    const address = this.address();
    this.photo.src = address ? NOT_LOADED : NO_PHOTO;
    if (!address) return;
    merge(loads, this.network.networkStatus.pipe(filter(Boolean)))
      .pipe(take(1), takeUntilDestroyed(this.life))
      .subscribe(() => {
        if (this.photo.src === NOT_LOADED) this.photo.src = this.address();
      });
  }
}
