import { Injectable, Signal, inject } from '@angular/core';
import { Session } from '@app/providers/api-service/session';
import { DeviceCamera, describePhotoError } from '@app/providers/device/camera';
import { KeyValueStore } from '@app/providers/device/key-value-store';
import { Fix, NoFixReason } from '@app/providers/device/position';
import { DraftOpener } from '@app/providers/forms/draft-opener';
import { DRAFT_PREFIX, DraftSummary, DRAFT_READ_TIMEOUT_MS, SUMMARY_PART } from '@app/providers/forms/drafts';
import { Messages } from '@app/providers/messages';
import { closeModals } from '@app/providers/screens/overlays';
import { PhotoData, insertLatePhoto } from './photo';

/** A photo that is being taken. Stored on the phone, because Android may close the app meanwhile. */
interface RequestedPhoto extends Omit<PhotoData, 'image' | 'url'> {
  /** storage key of the form's photos */
  keptAt: string;
}

interface OpenFormPhotos {
  draftKey: Signal<string>;
  addLatePhoto(photo: PhotoData): Promise<boolean>;
}

const REQUESTED_PHOTO_KEY = 'wanted photo';
const APP_CLOSED_TEXT = 'The app was closed before your photo was there. Please add it again.';
export const PHOTO_LOST_TEXT = 'Your photo could not be kept. Please add it again.';
const OPEN_FORM_OFFER_MS = 20_000;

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

  readonly photosOfOpenForms = new Set<OpenFormPhotos>();
  private recovery?: Promise<unknown>;

  /** If the phone closed the app while the camera was open, recovers the photo. */
  recover(): Promise<unknown> {
    return (this.recovery ??= this.recoverPhoto());
  }

  private async recoverPhoto() {
    if (!this.camera.isNative) return;
    const { photo, error } = (await this.camera.recoverPhoto()) ?? {};
    const requestedPhoto = await this.store.get<RequestedPhoto>(
      REQUESTED_PHOTO_KEY,
      photo ? DRAFT_READ_TIMEOUT_MS : undefined,
    );
    if (!requestedPhoto && !photo) return;
    this.store.remove(REQUESTED_PHOTO_KEY);
    const { keptAt: draftKey = '', ...data } = requestedPhoto ?? {};
    const why = error ? describePhotoError(error) : '';
    const isKept =
      photo && (await this.addToFormOrDraft(draftKey, { taken: new Date(), ...data, image: photo }));
    const outcome = isKept ? 'Your photo is kept.' : PHOTO_LOST_TEXT;
    this.reportOutcome(photo ? outcome : why || APP_CLOSED_TEXT, draftKey);
  }

  /** Opens the camera or gallery. First stores what the photo is for: the phone may close the app meanwhile. */
  async openCameraSafely<T>(
    requestedPhoto: RequestedPhoto,
    open: () => Promise<T>,
    location?: Promise<Fix | NoFixReason>,
  ): Promise<T> {
    let isOpen = !!requestedPhoto.keptAt;
    const saveNote = (at?: Fix | NoFixReason) =>
      isOpen &&
      this.store.set(
        REQUESTED_PHOTO_KEY,
        typeof at === 'object' ? { ...requestedPhoto, at } : requestedPhoto,
      );
    saveNote();
    location?.then(saveNote);
    try {
      return await open();
    } finally {
      isOpen = false;
      this.store.remove(REQUESTED_PHOTO_KEY);
    }
  }

  /** Adds a photo to its form, or to the draft if the form is closed. Returns false if that fails. */
  async addToFormOrDraft(draftKey: string, photo: PhotoData): Promise<boolean> {
    if (!draftKey) return false;
    if (await this.addToOpenForm(draftKey, photo)) return true;
    const stored = await this.store.get<PhotoData[], 'lost'>(draftKey, DRAFT_READ_TIMEOUT_MS, 'lost');
    if (stored === 'lost') return false;
    await this.store.set(draftKey, insertLatePhoto(stored ?? [], photo));
    // If the user has opened the form meanwhile, add the photo there, too.
    await this.addToOpenForm(draftKey, photo);
    return true;
  }

  private findPhotosOfOpenForm(draftKey: string) {
    return [...this.photosOfOpenForms].find((it) => it.draftKey() === draftKey);
  }

  private async addToOpenForm(draftKey: string, photo: PhotoData) {
    return this.findPhotosOfOpenForm(draftKey)?.addLatePhoto(photo);
  }

  /** If the photo's form is closed, offers to open it. */
  private async reportOutcome(text: string, draftKey: string) {
    if (this.findPhotosOfOpenForm(draftKey)) return this.messages.toast(text, 5000, { outcome: 'news' });
    const form = draftKey.slice(0, draftKey.lastIndexOf('/') + 1);
    const draft = await this.store.get<DraftSummary>(form + SUMMARY_PART);
    if (!draft || !this.session.isLoggedIn())
      return this.messages.toast(`${text} Open its form again to go on.`, 8000, { outcome: 'news' });
    if (
      (await this.messages.offerAction(text, 'Open', { closesAtLogout: true }, OPEN_FORM_OFFER_MS)) &&
      (await closeModals())
    )
      await this.draftOpener.open(form.slice(DRAFT_PREFIX.length), draft);
  }
}
