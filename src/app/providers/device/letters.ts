import { Injectable, computed, signal } from '@angular/core';

/**
 * The screen height, in pixels at normal text size, below which a page's footer scrolls with the content. Otherwise the
 * content would have too little room.
 */
const LOW_PX = 500;

/**
 * Measures how much the phone's text size setting enlarges the app's text. The web view applies that setting on top of
 * all styles. So styles for text that must fit into a limited space divide its size by `--app-zoom`.
 */
@Injectable({ providedIn: 'root' })
export class Letters {
  private readonly zoom = signal(1);
  private readonly height = signal(innerHeight);
  /**
   * Whether the screen has little height: in landscape, above an open keyboard, or with large text. Then a page's
   * footer, and the counts below its heading, scroll with the content instead of staying visible.
   */
  readonly crowded = computed(() => this.height() / this.zoom() < LOW_PX);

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
