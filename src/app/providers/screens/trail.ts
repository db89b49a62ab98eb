import { Location } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { placeInHistory } from '../privates';
import { tabMemory } from './tab-memory';

/** The number of screens that a browser keeps in its history. The app can't step back to older ones. */
const MAX_ENTRIES = 50;

/** Remembers which screens the user has opened, so that `Screens` can go back several steps to one of them. */
@Injectable({ providedIn: 'root' })
export class Trail {
  private readonly history = inject(Location);
  private readonly currentIndex = () => placeInHistory(this.history);
  /** The paths of the screens, by their index in the browser's history. */
  private readonly paths = () => tabMemory.read<Record<number, string>>('trail') ?? {};

  /** Returns the path of the previous screen; `undefined` if there is none. */
  before(): string | undefined {
    return this.paths()[this.currentIndex() - 1];
  }

  /** Returns the steps to the latest screen with this path, such as -2; `undefined` if there is none. */
  stepsTo(path: string): number | undefined {
    const here = this.currentIndex();
    const found = Object.entries(this.paths()).findLast(([index, it]) => Number(index) < here && it === path);
    return found && Number(found[0]) - here;
  }

  /** Adds the current screen. If it was newly opened, forgets the screens after it, as the browser does. */
  add(path: string, isHistoryStep: boolean) {
    const here = this.currentIndex();
    const isKept = (index: number) => index < here && index > here - MAX_ENTRIES;
    const others = Object.entries(this.paths()).filter(([index]) => isHistoryStep || isKept(Number(index)));
    tabMemory.keep('trail', { ...Object.fromEntries(others), [here]: path });
  }
}
