import { Injectable, computed, signal } from '@angular/core';

const SMALL_HEIGHT_PX = 500;

/**
 * Measures how much the phone's text size setting enlarges the app. Where text must fit into a limited space, styles
 * divide its size by `--app-zoom`.
 */
@Injectable({ providedIn: 'root' })
export class TextZoom {
  private readonly zoom = signal(1);
  private readonly height = signal(innerHeight);
  /** True if the screen has little height, as in landscape: a page's footer then scrolls with the content. */
  readonly hasLittleHeight = computed(() => this.height() / this.zoom() < SMALL_HEIGHT_PX);

  constructor() {
    const probe = document.createElement('div');
    probe.textContent = 'x';
    probe.ariaHidden = 'true';
    probe.style.cssText = 'position:absolute;visibility:hidden;font-size:100px;line-height:1;contain:content';
    document.body.append(probe);
    new ResizeObserver(([{ contentRect }]) => {
      const zoom = Math.round(contentRect.height) / 100 || 1;
      if (zoom === this.zoom()) return;
      this.zoom.set(zoom);
      document.documentElement.style.setProperty('--app-zoom', `${zoom}`);
    }).observe(probe);
    addEventListener('resize', () => this.height.set(innerHeight));
  }
}
