import { Signal, WritableSignal, computed, inject, signal } from '@angular/core';
import { waitInForeground } from '@app/providers/device/foreground';
import { Cancelled } from '@app/providers/cancelled';
import { PhotoRecovery } from './photo-recovery';

interface PendingPhoto {
  slot: string;
  /** identifies the record that the photo is for */
  draftKey: string;
  result: Promise<boolean>;
  stopController: AbortController;
  isExpected: WritableSignal<boolean>;
}

/** Milliseconds to wait for a photo after the user has returned from the camera. */
const MAX_WAIT_MS = 20_000;

export const rejectOnAbort = <T>(work: Promise<T>, signal: AbortSignal) =>
  Promise.race([
    work,
    new Promise<never>((_, reject) => signal.addEventListener('abort', () => reject(new Cancelled()))),
  ]);

/** The photos that are still being taken for a form. */
export class PendingPhotos {
  private readonly recovery = inject(PhotoRecovery);
  private readonly all = signal<readonly PendingPhoto[]>([]);
  private readonly current = computed(() => this.all().filter((it) => it.draftKey === this.draftKey()));
  readonly slots = computed(() => this.current().map(({ slot }) => slot));
  readonly expectedCount = computed(() => this.current().filter((it) => it.isExpected()).length);

  /** `draftKey`: storage key of the photos, which changes when the form shows another record. */
  constructor(private readonly draftKey: Signal<string>) {}

  async track(slot: string, work: (signal: AbortSignal) => Promise<boolean>): Promise<boolean> {
    const stopController = new AbortController();
    const result = rejectOnAbort(work(stopController.signal), stopController.signal);
    const isExpected = signal(true);
    waitInForeground(MAX_WAIT_MS).then(() => isExpected.set(false));
    const pendingPhoto = { slot, draftKey: this.draftKey(), result, stopController, isExpected };
    this.all.update((all) => [...all, pendingPhoto]);
    try {
      return await result;
    } finally {
      this.all.update((all) => all.filter((it) => it !== pendingPhoto));
    }
  }

  /** Waits for the photos that are still being taken. Returns false if that takes more than 20 s. */
  async whenArrived(): Promise<boolean> {
    const arriving = [this.recovery.recover(), ...this.current().map(({ result }) => result)];
    const settled = Promise.allSettled(arriving).then(() => true);
    const hasArrived = await Promise.race([settled, waitInForeground(MAX_WAIT_MS).then(() => false)]);
    if (!hasArrived) this.stopWaiting();
    return hasArrived;
  }

  /** Stops waiting for photos. Returns false if there were none to wait for. */
  stopWaiting(): boolean {
    const pendingPhotos = this.current();
    for (const { stopController } of pendingPhotos) stopController.abort();
    return pendingPhotos.length > 0;
  }
}
