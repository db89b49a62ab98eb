import { Location } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { placeInHistory } from '../privates';
import { tabMemory } from './tab-memory';

/** The browser keeps so many screens in its history: what is gone can't be stepped back to. */
const HELD = 50;

/** The screens in the browser's history, as far as this login has opened them. */
@Injectable({ providedIn: 'root' })
export class Trail {
  private readonly history = inject(Location);
  private readonly here = () => placeInHistory(this.history);
  /** The paths of the screens by their place in the history. */
  private readonly paths = () => tabMemory.read<Record<number, string>>('trail') ?? {};

  /** The path of the screen before the one in sight. */
  before(): string | undefined {
    return this.paths()[this.here() - 1];
  }

  /** How many steps back the last screen with that path lies, `-2`; undefined when there is none. */
  stepsTo(path: string): number | undefined {
    const here = this.here();
    const found = Object.entries(this.paths()).findLast(([place, it]) => Number(place) < here && it === path);
    return found && Number(found[0]) - here;
  }

  /** Notes the screen in sight. Only a step back leaves those after it in the history. */
  add(path: string, isStep: boolean) {
    const here = this.here();
    const isHeld = (place: number) => place < here && place > here - HELD;
    const others = Object.entries(this.paths()).filter(([place]) => isStep || isHeld(Number(place)));
    tabMemory.keep('trail', { ...Object.fromEntries(others), [here]: path });
  }
}
