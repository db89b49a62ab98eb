import { Signal, WritableSignal, computed, inject, signal } from '@angular/core';
import { inFrontFor } from '@app/providers/device/in-front';
import { Stopped } from '@app/providers/stopped';
import { LatePhoto } from './late-photo';

/** A photo that the user takes, or that the phone makes ready. */
interface Take {
  slot: string;
  /** what it was started for */
  keptAt: string;
  done: Promise<boolean>;
  stop: AbortController;
  isExpected: WritableSignal<boolean>;
}

/** Nobody waits longer for a photo that the phone hasn't handed over. */
const ARRIVAL_MS = 20_000;

/** What comes of it; fails as `Stopped` once it is given up. */
export const unlessAborted = <T>(work: Promise<T>, signal: AbortSignal) =>
  Promise.race([
    work,
    new Promise<never>((_, reject) => signal.addEventListener('abort', () => reject(new Stopped()))),
  ]);

/** The photos on their way into a form: those of the record that it shows now. */
export class Takes {
  private readonly late = inject(LatePhoto);
  private readonly all = signal<readonly Take[]>([]);
  private readonly here = computed(() => this.all().filter((it) => it.keptAt === this.keptAt()));
  /** What they are called. */
  readonly slots = computed(() => this.here().map(({ slot }) => slot));
  /** How many should soon be there. A phone may never tell that none comes. */
  readonly expected = computed(() => this.here().filter((it) => it.isExpected()).length);

  /** `keptAt` tells the record from others. */
  constructor(private readonly keptAt: Signal<string>) {}

  /** Takes one. Its signal ends it when it is given up. */
  async run(slot: string, work: (signal: AbortSignal) => Promise<boolean>): Promise<boolean> {
    const stop = new AbortController();
    const done = unlessAborted(work(stop.signal), stop.signal);
    const isExpected = signal(true);
    inFrontFor(ARRIVAL_MS).then(() => isExpected.set(false));
    const take = { slot, keptAt: this.keptAt(), done, stop, isExpected };
    this.all.update((all) => [...all, take]);
    try {
      return await done;
    } finally {
      this.all.update((all) => all.filter((it) => it !== take));
    }
  }

  /** Settles once they are in, or given up: then it is false. */
  async arrival(): Promise<boolean> {
    const coming = [this.late.follow(), ...this.here().map(({ done }) => done)];
    const settled = Promise.allSettled(coming).then(() => true);
    const isIn = await Promise.race([settled, inFrontFor(ARRIVAL_MS).then(() => false)]);
    if (!isIn) this.giveUp();
    return isIn;
  }

  /** Whether there were any to give up. */
  giveUp(): boolean {
    const coming = this.here();
    for (const { stop } of coming) stop.abort();
    return coming.length > 0;
  }
}
