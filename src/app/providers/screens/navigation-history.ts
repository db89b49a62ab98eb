import { Location } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { historyIndex } from '../internals';
import { tabMemory } from './tab-memory';

/** Browsers remember only this many screens. */
const MAX_ENTRIES = 50;

/** Remembers the opened screens, so that `Screens` can go back to one of them. */
@Injectable({ providedIn: 'root' })
export class NavigationHistory {
  private readonly browserHistory = inject(Location);
  private readonly currentIndex = () => historyIndex(this.browserHistory);
  /** The paths of the opened screens, by their index in the browser's history. */
  private readonly paths = () => tabMemory.read<Record<number, string>>('trail') ?? {};

  previousPath(): string | undefined {
    return this.paths()[this.currentIndex() - 1];
  }

  /** Returns the number of steps to the latest screen with this path, such as -2. */
  stepsBackTo(path: string): number | undefined {
    const currentIndex = this.currentIndex();
    const found = Object.entries(this.paths()).findLast(
      ([index, it]) => Number(index) < currentIndex && it === path,
    );
    return found && Number(found[0]) - currentIndex;
  }

  add(path: string, isHistoryStep: boolean) {
    const currentIndex = this.currentIndex();
    const isKept = (index: number) => index < currentIndex && index > currentIndex - MAX_ENTRIES;
    const others = Object.entries(this.paths()).filter(([index]) => isHistoryStep || isKept(Number(index)));
    tabMemory.write('trail', { ...Object.fromEntries(others), [currentIndex]: path });
  }
}
