import { Injectable, computed, signal } from '@angular/core';

/** Screens with less height than this, in px at the usual size of letters, have no room for more than one bar. */
const LOW = 500;

/**
 * How much the phone's own setting enlarges letters. The web view does so after all styles, so that a size can't
 * be kept small by them alone: those that have to fit divide it by `--app-zoom`.
 */
@Injectable({ providedIn: 'root' })
export class Letters {
  private readonly zoom = signal(1);
  private readonly height = signal(innerHeight);
  /** On its side, behind a keyboard, or with large letters: what stands around a list scrolls with it. */
  readonly crowded = computed(() => this.height() / this.zoom() < LOW);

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
