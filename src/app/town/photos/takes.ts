import { Signal, WritableSignal, computed, inject, signal } from '@angular/core';
import { inFrontFor } from '@app/providers/device/in-front';
import { Stopped } from '@app/providers/stopped';
import { LatePhoto } from './late-photo';

/** A photo that the user is taking, or that the phone is still preparing. */
interface Take {
  slot: string;
  /** identifies the record that the photo is for, even if the form now shows another record */
  keptAt: string;
  done: Promise<boolean>;
  stop: AbortController;
  isExpected: WritableSignal<boolean>;
}

/** Milliseconds to wait for a photo. The time starts anew when the user comes back to the app from the camera. */
const ARRIVAL_MS = 20_000;

/** Returns the result of the work, or throws `Stopped` as soon as the signal is aborted. */
export const unlessAborted = <T>(work: Promise<T>, signal: AbortSignal) =>
  Promise.race([
    work,
    new Promise<never>((_, reject) => signal.addEventListener('abort', () => reject(new Stopped()))),
  ]);

/** The photos that are still being taken for the record that a form shows now. */
export class Takes {
  private readonly late = inject(LatePhoto);
  private readonly all = signal<readonly Take[]>([]);
  private readonly current = computed(() => this.all().filter((it) => it.keptAt === this.keptAt()));
  /** The slots of the photos that are still being taken. */
  readonly slots = computed(() => this.current().map(({ slot }) => slot));
  /**
   * How many photos will probably arrive. After `ARRIVAL_MS` a photo no longer counts: some phones never report that
   * the user has cancelled.
   */
  readonly expected = computed(() => this.current().filter((it) => it.isExpected()).length);

  /** `keptAt`: storage key for the photos of the shown record. It changes when the form shows another record. */
  constructor(private readonly keptAt: Signal<string>) {}

  /** Calls `work`, which takes one photo. The signal that it gets is aborted if the app stops waiting for the photo. */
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

  /** Waits until all photos have arrived. If that takes more than 20 s, stops waiting for them and returns false. */
  async arrival(): Promise<boolean> {
    const arriving = [this.late.follow(), ...this.current().map(({ done }) => done)];
    const settled = Promise.allSettled(arriving).then(() => true);
    const hasArrived = await Promise.race([settled, inFrontFor(ARRIVAL_MS).then(() => false)]);
    if (!hasArrived) this.giveUp();
    return hasArrived;
  }

  /** Stops waiting for the photos that are still being taken. Returns whether there were any. */
  giveUp(): boolean {
    const coming = this.current();
    for (const { stop } of coming) stop.abort();
    return coming.length > 0;
  }
}
