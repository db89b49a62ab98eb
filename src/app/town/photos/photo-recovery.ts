import { Injectable, Signal, inject } from '@angular/core';
import { Session } from '@app/providers/api-service/session';
import { DeviceCamera, whyNoPhoto } from '@app/providers/device/camera';
import { KeyValueStore } from '@app/providers/device/key-value-store';
import { Fix, NoFix } from '@app/providers/device/position';
import { DraftOpener } from '@app/providers/forms/draft-opener';
import { DRAFT_PREFIX, DraftSummary, SLOW_PHONE_MS, SUMMARY } from '@app/providers/forms/drafts';
import { Messages } from '@app/providers/messages';
import { closeModals } from '@app/providers/screens/close-modals';
import { PhotoData, withLate } from './photo';

/** A photo that is being taken. Stored on the phone, because Android may close the app meanwhile. */
interface Wanted extends Omit<PhotoData, 'image' | 'url'> {
  /** storage key of the form's photos */
  keptAt: string;
}

interface OpenPhotos {
  draftKey: Signal<string>;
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
export class PhotoRecovery {
  private readonly camera = inject(DeviceCamera);
  private readonly draftOpener = inject(DraftOpener);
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
    const { photo, error } = (await this.camera.recoverPhoto()) ?? {};
    const wanted = await this.store.get<Wanted>(WANTED, photo ? SLOW_PHONE_MS : undefined);
    if (!wanted && !photo) return;
    this.store.remove(WANTED);
    const { keptAt: draftKey = '', ...data } = wanted ?? {};
    const why = error ? whyNoPhoto(error) : '';
    const isKept = photo && (await this.keepFor(draftKey, { taken: new Date(), ...data, image: photo }));
    const outcome = isKept ? 'Your photo is kept.' : NOT_KEPT;
    this.tell(photo ? outcome : why || CLOSED, draftKey);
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
  async keepFor(draftKey: string, photo: PhotoData): Promise<boolean> {
    if (!draftKey) return false;
    if (await this.handOver(draftKey, photo)) return true;
    const stored = await this.store.get<PhotoData[], 'lost'>(draftKey, SLOW_PHONE_MS, 'lost');
    if (stored === 'lost') return false;
    await this.store.set(draftKey, withLate(stored ?? [], photo));
    // If the user has opened the form meanwhile, add the photo there, too.
    await this.handOver(draftKey, photo);
    return true;
  }

  private formOf(draftKey: string) {
    return [...this.open].find((it) => it.draftKey() === draftKey);
  }

  private async handOver(draftKey: string, photo: PhotoData) {
    return this.formOf(draftKey)?.receive(photo);
  }

  /** If the photo's form is closed, offers to open it. */
  private async tell(text: string, draftKey: string) {
    if (this.formOf(draftKey)) return this.messages.toast(text, 5000, { outcome: 'news' });
    const form = draftKey.slice(0, draftKey.lastIndexOf('/') + 1);
    const draft = await this.store.get<DraftSummary>(form + SUMMARY);
    if (!draft || !this.session.isLoggedIn())
      return this.messages.toast(`${text} Open its form again to go on.`, 8000, { outcome: 'news' });
    if ((await this.messages.offer(text, 'Open', { isOwn: true }, OFFER_MS)) && (await closeModals()))
      await this.draftOpener.open(form.slice(DRAFT_PREFIX.length), draft);
  }
}
