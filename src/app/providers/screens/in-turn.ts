import { Injectable, inject } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { debounceTime, filter, firstValueFrom, fromEvent, merge } from 'rxjs';
import { Cover } from '../cover';
import { openAbove } from './close-modals';

/** Milliseconds to wait after a modal or alert has closed: another one may follow. */
const CALM_MS = 500;

const CLOSED = ['Alert', 'ActionSheet', 'Popover', 'Modal'].map((it) => `ion${it}DidDismiss`);

/** Delays what opens without a tap, such as a push notification, until the user has answered all questions. */
@Injectable({ providedIn: 'root' })
export class InTurn {
  private readonly cover = inject(Cover);
  private readonly changes = merge(
    toObservable(this.cover.on),
    ...CLOSED.map((type) => fromEvent(document, type)),
  );

  /** Waits until all alerts and blocking overlays have closed; with `alone`, also all modals. */
  async comes({ alone }: { alone?: true } = {}) {
    const isInTheWay = (it: Element) => alone || !it.matches('ion-modal');
    const isFree = () => !this.cover.on() && !openAbove().some(isInTheWay);
    await firstValueFrom(this.changes.pipe(debounceTime(CALM_MS), filter(isFree)));
  }
}
