import { Injectable, inject } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { debounceTime, filter, firstValueFrom, fromEvent, merge } from 'rxjs';
import { Cover } from '../cover';
import { openAbove } from './close-modals';

/** A question may follow what has just ended. */
const CALM_MS = 500;

const CLOSED = ['Alert', 'ActionSheet', 'Popover', 'Modal'].map((it) => `ion${it}DidDismiss`);

/** For what opens by itself: the user's own tap comes first, and what they are asked. */
@Injectable({ providedIn: 'root' })
export class InTurn {
  private readonly cover = inject(Cover);
  private readonly changes = merge(
    toObservable(this.cover.on),
    ...CLOSED.map((type) => fromEvent(document, type)),
  );

  /** Settles once nothing covers the app and nothing is asked; `alone`: when no window is open either. */
  async comes({ alone }: { alone?: true } = {}) {
    const isInTheWay = (it: Element) => alone || !it.matches('ion-modal');
    const isFree = () => !this.cover.on() && !openAbove().some(isInTheWay);
    await firstValueFrom(this.changes.pipe(debounceTime(CALM_MS), filter(isFree)));
  }
}
