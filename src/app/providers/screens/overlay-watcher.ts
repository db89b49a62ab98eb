import { Injectable, inject } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { debounceTime, filter, firstValueFrom, fromEvent, merge } from 'rxjs';
import { LoadingOverlay } from '../loading-overlay';
import { openAbove } from './close-modals';

/** Milliseconds to wait after a modal or alert has closed: another one may follow. */
const CALM_MS = 500;

const CLOSED = ['Alert', 'ActionSheet', 'Popover', 'Modal'].map((it) => `ion${it}DidDismiss`);

/** Push notifications and the update screen wait here until the user has closed all alerts. */
@Injectable({ providedIn: 'root' })
export class OverlayWatcher {
  private readonly overlay = inject(LoadingOverlay);
  private readonly changes = merge(
    toObservable(this.overlay.isShown),
    ...CLOSED.map((type) => fromEvent(document, type)),
  );

  /** Resolves once no alert or loading overlay is open. `alone`: waits until the modals are closed, too. */
  async whenClosed({ alone }: { alone?: true } = {}) {
    const isInTheWay = (it: Element) => alone || !it.matches('ion-modal');
    const isFree = () => !this.overlay.isShown() && !openAbove().some(isInTheWay);
    await firstValueFrom(this.changes.pipe(debounceTime(CALM_MS), filter(isFree)));
  }
}
