import { Injectable, inject } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { debounceTime, filter, firstValueFrom, fromEvent, merge } from 'rxjs';
import { Cover } from '../cover';
import { openAbove } from './close-modals';

/** Milliseconds to wait after a modal or alert has closed: another one may follow. */
const CALM_MS = 500;

const CLOSED = ['Alert', 'ActionSheet', 'Popover', 'Modal'].map((it) => `ion${it}DidDismiss`);

/** Push notifications and the update screen wait here until the user has closed all alerts. */
@Injectable({ providedIn: 'root' })
export class InTurn {
  private readonly cover = inject(Cover);
  private readonly changes = merge(
    toObservable(this.cover.on),
    ...CLOSED.map((type) => fromEvent(document, type)),
  );

  /** Resolves once no alert or blocking overlay is open. `alone`: waits until the modals are closed, too. */
  async comes({ alone }: { alone?: true } = {}) {
    const isInTheWay = (it: Element) => alone || !it.matches('ion-modal');
    const isFree = () => !this.cover.on() && !openAbove().some(isInTheWay);
    await firstValueFrom(this.changes.pipe(debounceTime(CALM_MS), filter(isFree)));
  }
}
