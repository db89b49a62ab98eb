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

/** A photo that is being taken. Stored on the phone, because Android may close the app meanwhile. */
interface Wanted extends Omit<PhotoData, 'image' | 'url'> {
  /** storage key of the form's photos */
  keptAt: string;
}

interface OpenPhotos {
  keptAt: Signal<string>;
  receive(photo: PhotoData): Promise<boolean>;
}

const WANTED = 'wanted photo';
const CLOSED = 'The app was closed before your photo was there. Please add it again.';
export const NOT_KEPT = 'Your photo could not be kept. Please add it again.';
const OFFER_MS = 20_000;

/**
 * Recovers photos if the phone closes the app while the camera is open. After the restart, adds the photo to the form
 * or draft that it was taken for, or asks the user to add it again.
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

  /** If the phone closed the app while the camera was open, recovers the photo. */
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
    const outcome = isKept ? 'Your photo is kept.' : NOT_KEPT;
    this.tell(photo ? outcome : why || CLOSED, keptAt);
  }

  /** Opens the camera or gallery. First stores what the photo is for: the phone may close the app meanwhile. */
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

  /** Adds a photo to its form, or to the draft if the form is closed. Returns false if that fails. */
  async keepFor(keptAt: string, photo: PhotoData): Promise<boolean> {
    if (!keptAt) return false;
    if (await this.handOver(keptAt, photo)) return true;
    const kept = await this.store.get<PhotoData[], 'lost'>(keptAt, SLOW_PHONE_MS, 'lost');
    if (kept === 'lost') return false;
    await this.store.set(keptAt, withLate(kept ?? [], photo));
    // If the user has opened the form meanwhile, add the photo there, too.
    await this.handOver(keptAt, photo);
    return true;
  }

  private formOf(keptAt: string) {
    return [...this.open].find((it) => it.keptAt() === keptAt);
  }

  private async handOver(keptAt: string, photo: PhotoData) {
    return this.formOf(keptAt)?.receive(photo);
  }

  /** If the photo's form is closed, offers to open it. */
  private async tell(text: string, keptAt: string) {
    if (this.formOf(keptAt)) return this.messages.toast(text, 5000, { outcome: 'news' });
    const form = keptAt.slice(0, keptAt.lastIndexOf('/') + 1);
    const draft = await this.store.get<KeptForm>(form + ABOUT);
    if (!draft || !this.session.entered())
      return this.messages.toast(`${text} Open its form again to go on.`, 8000, { outcome: 'news' });
    if ((await this.messages.offer(text, 'Open', { isOwn: true }, OFFER_MS)) && (await closeModals()))
      await this.goOn.open(form.slice(SHELF.length), draft);
  }
}
