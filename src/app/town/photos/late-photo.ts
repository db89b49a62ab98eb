import { Injectable, inject } from '@angular/core';
import { Session } from '@app/providers/api-service/session';
import { DeviceCamera, whyNoPhoto } from '@app/providers/device/camera';
import { KeyValueStore } from '@app/providers/device/key-value-store';
import { Fix, NoFix } from '@app/providers/device/position';
import { GoOn } from '@app/providers/forms/go-on';
import { ABOUT, KeptForm, SHELF } from '@app/providers/forms/kept-entries';
import { Messages } from '@app/providers/messages';
import { closeModals } from '@app/providers/screens/close-modals';
import { PhotoData } from './photo';

/** What a photo is taken for: where that is kept, and what is known of it. */
interface Wanted extends Omit<PhotoData, 'image' | 'url'> {
  keptAt: string;
}

const WANTED = 'wanted photo';
const CLOSED = 'The app was closed before your photo was there. Please add it again.';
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

  async follow() {
    if (!this.camera.isNative) return;
    const wanted = await this.store.get<Wanted>(WANTED);
    if (!wanted) return;
    this.store.remove(WANTED);
    const { photo, error } = (await this.camera.late()) ?? {};
    const { keptAt, ...data } = wanted;
    if (photo) await this.keepFor(keptAt, { ...data, image: photo, taken: new Date() });
    const why = error ? whyNoPhoto(error) : '';
    await this.offer(photo ? 'Your photo is kept.' : why || CLOSED, keptAt);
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

  /** Lays a photo to those of a record that no form shows now. They come back with it. */
  async keepFor(keptAt: string, photo: PhotoData) {
    if (!keptAt) return;
    const kept = (await this.store.get<PhotoData[]>(keptAt)) ?? [];
    await this.store.set(keptAt, [...kept, photo]);
  }

  /** Says what became of a photo, and leads to its form. */
  private async offer(said: string, keptAt: string) {
    const form = keptAt.slice(0, keptAt.lastIndexOf('/') + 1);
    const its = await this.store.get<KeptForm>(form + ABOUT);
    if (!its || !this.session.entered())
      return this.messages.toast(`${said} Open its form again to go on.`, 8000, { outcome: 'news' });
    if ((await this.messages.offer(said, 'Open', {}, OFFER_MS)) && (await closeModals()))
      await this.goOn.open(form.slice(SHELF.length), its);
  }
}
