import { Directive, ElementRef, computed, inject, input } from '@angular/core';
import { atServer } from '@app/providers/at-server';

/** A landscape, struck through. */
const MISSING = `data:image/svg+xml,${encodeURIComponent(
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64" width="64" height="64"><path fill="#d3dad7" d="M0 0h64v64H0z"/><path fill="none" stroke="#4b5753" stroke-width="2" stroke-linejoin="round" stroke-linecap="round" d="M22 25h20v14H22zM22 36l6-5 5 4 3-3 6 5M20 20l24 24"/></svg>`,
)}`;

/** A photo, here or at the server. When it can't be loaded, a sign shows in its place. */
@Directive({
  selector: 'img[appPhoto]',
  host: { '[src]': 'address()', '(error)': 'photo.src = missing' },
})
export class PhotoDirective {
  readonly src = input.required<string | null | undefined>();

  protected readonly address = computed(() => atServer(this.src()));
  protected readonly photo = inject<ElementRef<HTMLImageElement>>(ElementRef).nativeElement;
  protected readonly missing = MISSING;
}
