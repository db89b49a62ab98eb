import { Injectable, inject } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { debounceTime, filter, firstValueFrom, fromEvent, merge } from 'rxjs';
import { LoadingOverlay } from '../loading-overlay';
import { findOpenOverlays } from './overlays';

/** Milliseconds to wait after a modal or alert has closed: another one may follow. */
const NEXT_OVERLAY_WAIT_MS = 500;

const CLOSE_EVENTS = ['Alert', 'ActionSheet', 'Popover', 'Modal'].map((it) => `ion${it}DidDismiss`);

/** Push notifications and the update screen wait here until the user has closed all alerts. */
@Injectable({ providedIn: 'root' })
export class OverlayWatcher {
  private readonly overlay = inject(LoadingOverlay);
  private readonly changes = merge(
    toObservable(this.overlay.isShown),
    ...CLOSE_EVENTS.map((type) => fromEvent(document, type)),
  );

  /** Resolves once no alert or loading overlay is open. `includesModals`: waits until the modals are closed, too. */
  async whenClosed({ includesModals }: { includesModals?: true } = {}) {
    const isInTheWay = (it: Element) => includesModals || !it.matches('ion-modal');
    const isFree = () => !this.overlay.isShown() && !findOpenOverlays().some(isInTheWay);
    await firstValueFrom(this.changes.pipe(debounceTime(NEXT_OVERLAY_WAIT_MS), filter(isFree)));
  }
}
