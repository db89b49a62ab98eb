import { Injectable, Signal, inject } from '@angular/core';
import { Session } from '@app/providers/api-service/session';
import { DeviceCamera, whyNoPhoto } from '@app/providers/device/camera';
import { KeyValueStore } from '@app/providers/device/key-value-store';
import { Fix, NoFix } from '@app/providers/device/position';
import { GoOn } from '@app/providers/forms/go-on';
import { ABOUT, KeptForm, SHELF, SLOW_PHONE_MS } from '@app/providers/forms/kept-entries';
import { Messages } from '@app/providers/messages';
import { closeModals } from '@app/providers/screens/close-modals';
import { PhotoData, withLate } from './photo';

/** What a photo is taken for: where that is kept, and what is known of it. */
interface Wanted extends Omit<PhotoData, 'image' | 'url'> {
  keptAt: string;
}

/** The photos of an open form. */
interface OpenPhotos {
  keptAt: Signal<string>;
  /** Takes in one that comes late; false when the form shows another record by then, or is gone. */
  receive(photo: PhotoData): Promise<boolean>;
}

const WANTED = 'wanted photo';
const CLOSED = 'The app was closed before your photo was there. Please add it again.';
export const NOT_KEPT = 'Your photo could not be kept. Please add it again.';
const OFFER_MS = 20_000;

/**
 * A phone may end the app while the user takes a photo or chooses one. Android hands over one from the camera at the
 * next start.
 */
@Injectable({ providedIn: 'root' })
export class LatePhoto {
  private readonly camera = inject(DeviceCamera);
  private readonly goOn = inject(GoOn);
  private readonly messages = inject(Messages);
  private readonly session = inject(Session);
  private readonly store = inject(KeyValueStore);

  readonly open = new Set<OpenPhotos>();
  private arriving?: Promise<unknown>;

  /** Settles once a photo that the phone had for the app is with its form. */
  follow(): Promise<unknown> {
    return (this.arriving ??= this.fetch());
  }

  private async fetch() {
    if (!this.camera.isNative) return;
    const { photo, error } = (await this.camera.late()) ?? {};
    const wanted = await this.store.get<Wanted>(WANTED, photo ? SLOW_PHONE_MS : undefined);
    if (!wanted && !photo) return;
    this.store.remove(WANTED);
    const { keptAt = '', ...data } = wanted ?? {};
    const why = error ? whyNoPhoto(error) : '';
    const isKept = photo && (await this.keepFor(keptAt, { taken: new Date(), ...data, image: photo }));
    const said = isKept ? 'Your photo is kept.' : NOT_KEPT;
    this.tell(photo ? said : why || CLOSED, keptAt);
  }

  /** Notes what a photo is for, as long as that is being taken, and where the user stands once that is `found`. */
  async during<T>(wanted: Wanted, open: () => Promise<T>, found?: Promise<Fix | NoFix>): Promise<T> {
    let isOpen = !!wanted.keptAt;
    const note = (at?: Fix | NoFix) =>
      isOpen && this.store.set(WANTED, typeof at === 'object' ? { ...wanted, at } : wanted);
    note();
    found?.then(note);
    try {
      return await open();
    } finally {
      isOpen = false;
      this.store.remove(WANTED);
    }
  }

  /** Lays a photo to the others of its record, in the open form or where they are kept. False where they can't be read. */
  async keepFor(keptAt: string, photo: PhotoData): Promise<boolean> {
    if (!keptAt) return false;
    if (await this.handOver(keptAt, photo)) return true;
    const kept = await this.store.get<PhotoData[], 'lost'>(keptAt, SLOW_PHONE_MS, 'lost');
    if (kept === 'lost') return false;
    await this.store.set(keptAt, withLate(kept ?? [], photo));
    // Who has opened the form in between may have read it before that.
    await this.handOver(keptAt, photo);
    return true;
  }

  private formOf(keptAt: string) {
    return [...this.open].find((it) => it.keptAt() === keptAt);
  }

  private async handOver(keptAt: string, photo: PhotoData) {
    return this.formOf(keptAt)?.receive(photo);
  }

  /** Says what became of a photo, and leads to its form. */
  private async tell(said: string, keptAt: string) {
    if (this.formOf(keptAt)) return this.messages.toast(said, 5000, { outcome: 'news' });
    const form = keptAt.slice(0, keptAt.lastIndexOf('/') + 1);
    const its = await this.store.get<KeptForm>(form + ABOUT);
    if (!its || !this.session.entered())
      return this.messages.toast(`${said} Open its form again to go on.`, 8000, { outcome: 'news' });
    if ((await this.messages.offer(said, 'Open', { isOwn: true }, OFFER_MS)) && (await closeModals()))
      await this.goOn.open(form.slice(SHELF.length), its);
  }
}
