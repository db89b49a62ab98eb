import { DestroyRef, computed, inject, signal } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { filter, firstValueFrom } from 'rxjs';
import { Messages, currentUrl } from '@app/providers/messages';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import type { CameraGuard } from '@app/providers/device/camera';
import { PhotoSize } from '@app/providers/device/fit-photo';
import { Session } from '@app/providers/api-service/session';
import { DevicePosition, Fix } from '@app/providers/device/position';
import { DraftPhotos } from '@app/providers/forms/form-parts';
import { LocationFetchService } from '@app/providers/position/location-fetch.service';
import { LocationService } from '@app/providers/position/location.service';
import { PhotoService, DEFAULT_PHOTO_SIZE } from '@app/providers/photo.service';
import { Cancelled } from '@app/providers/cancelled';
import { readFile } from './files';
import { PHOTO_LOST_TEXT, PhotoRecovery } from './photo-recovery';
import { Photo, PhotoData, insertLatePhoto } from './photo';
import { PhotoUpload, UploadTexts } from './photo-upload';
import { PendingPhotos, rejectOnAbort } from './pending-photos';

export type PhotoSource = 'gallery' | 'camera' | 'menu';

interface PhotosOptions {
  limit?: number | (() => number | undefined);
  /** Message for a tap on "Add photo" once there are `limit` photos. Default: the button disappears. */
  tooManyMessage?: () => readonly [text: string, ms: number] | undefined;
  /** Whether the request contains the pictures themselves, not their addresses. */
  sendsPhotosInline?: boolean | (() => boolean | undefined);
  /** Whether to send the picture with the form if its upload has failed. */
  attachesFailedPhotos?: () => boolean | undefined;
  /** Messages after a photo was taken, was uploaded, or failed to upload. */
  toastTexts?: () => { photoTaken?: string; uploaded?: string; uploadFailed?: UploadTexts };
  /** Whether the form can be sent without photos. */
  isOptional?: () => boolean;
  size?: PhotoSize;
  /** Whether photos from the camera are saved with their location. */
  savesLocation?: boolean | (() => boolean | undefined);
  /** Returns a message if no photo can be taken at `userLocation`, for example too far from the place of work. */
  whyNotAllowed?: (userLocation: Fix, photoCount: number) => string | undefined;
  hasDismissButton?: boolean;
  /** Return false to allow photos everywhere, without asking `whyNotAllowed`. */
  isLocationRestricted?: () => boolean;
  /** Message if location is switched off on the phone. */
  locationOffText?: string;
  /** Returns the name to show for a `slot`. Default: the slot itself. */
  labelOf?: (slot: string) => string;
  /** Called when the user removes a photo that came with the record. Return false to keep the photo. */
  deleteStoredPhoto?: (url: string) => Promise<boolean>;
}

/**
 * The photos of a form. Create them in an injection context, and show them in an `<app-photo-field>`:
 *
 *     readonly photos = new Photos({ limit: 3 }); // in the template: <app-photo-field [photos]="photos" />
 *
 * Each photo is uploaded as soon as it is taken. Before the form is sent, `prepareToSend()` waits for the uploads, and
 * returns what to save in the record. As a part of a `DraftForm`, photos are stored with its draft.
 *
 * docs/sending.md explains how photos help to find a new record after a lost reply.
 */
export class Photos implements DraftPhotos {
  private readonly photoService = inject(PhotoService);
  private readonly locationTracker = inject(LocationFetchService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly locationService = inject(LocationService);
  private readonly devicePosition = inject(DevicePosition);
  private readonly photoUpload = inject(PhotoUpload);
  private readonly session = inject(Session);
  private readonly overlay = inject(LoadingOverlay);
  private readonly messages = inject(Messages);
  private readonly recovery = inject(PhotoRecovery);

  private readonly list = signal<readonly Photo[]>([]);
  readonly newPhotos = computed(() => this.list().filter((it) => !it.isStored));
  /** A new photo hides the record's photo of the same name, such as "Before". */
  readonly all = computed((): readonly Photo[] => {
    const slots = this.newPhotos().map((it) => it.data().slot);
    return this.list().filter((it) => !it.isStored || !it.data().slot || !slots.includes(it.data().slot));
  });
  readonly draftKey = signal('');
  readonly isRestored = signal(false);
  private readonly isRestored$ = toObservable(this.isRestored);
  private readonly pendingPhotos = new PendingPhotos(this.draftKey);
  /** Names of the photos that are still being taken. */
  readonly pendingSlots = this.pendingPhotos.slots;
  readonly isBusy = computed(() => this.pendingSlots().length > 0);
  /** Whether the camera may still return a photo. If not, the user has probably cancelled. */
  readonly isPhotoExpected = computed(() => this.pendingPhotos.expectedCount() > 0);
  readonly newUrls = () =>
    this.sendsPhotosInline() ? [] : this.list().flatMap((it) => (it.isStored ? [] : (it.data().url ?? [])));
  readonly whenPhotosTaken = () => this.pendingPhotos.whenArrived();
  private readonly limit = computed(() => {
    const { limit } = this.options;
    return (typeof limit === 'function' ? limit() : limit) ?? Infinity;
  });
  readonly isFull = computed(() => this.all().length >= this.limit());
  /** Whether the button to add a photo disappears at the limit. */
  readonly hidesButtonWhenFull = computed(() => !this.options.tooManyMessage?.());
  /** Names of the photos that the user has removed. */
  readonly removedSlots = new Set<string | undefined>();

  constructor(private readonly options: PhotosOptions = {}) {
    this.recovery.photosOfOpenForms.add(this);
    this.destroyRef.onDestroy(() => {
      this.recovery.photosOfOpenForms.delete(this);
      for (const photo of this.list()) photo.cancelUpload();
    });
  }

  private sendsPhotosInline() {
    const { sendsPhotosInline } = this.options;
    return typeof sendsPhotosInline === 'function' ? sendsPhotosInline() : sendsPhotosInline;
  }

  labelOf({ slot = '' }: PhotoData): string {
    return this.options.labelOf?.(slot) ?? slot;
  }

  findBySlot(slot: string): Photo | undefined {
    return this.all().find((it) => it.data().slot === slot);
  }

  /** Returns whether a photo was added. */
  async addPhoto(source: PhotoSource | File, slot = '', photoToReplace?: Photo): Promise<boolean> {
    const photoCount = this.all().length + this.pendingPhotos.expectedCount();
    return this.pendingPhotos.track(slot, (signal) =>
      this.takeAndAddPhoto(source, slot, photoCount, signal, photoToReplace),
    );
  }

  private async takeAndAddPhoto(
    source: PhotoSource | File,
    slot: string,
    photoCount: number,
    signal: AbortSignal,
    photoToReplace?: Photo,
  ): Promise<boolean> {
    const draftKey = this.draftKey();
    const screen = currentUrl();
    const { loginId } = this.session;
    // The session may end while the photo is being taken. The photo then goes into the draft.
    const isCutOff = () => this.destroyRef.destroyed && loginId !== this.session.loginId;
    const hasLeft = () => draftKey !== this.draftKey() || isCutOff();
    if (!photoToReplace && !this.hasRoom(slot)) return false;
    const { hasDismissButton, isLocationRestricted, locationOffText } = this.options;
    const whyNotAllowed = isLocationRestricted?.() === false ? undefined : this.options.whyNotAllowed;
    const userLocation =
      whyNotAllowed &&
      (await this.overlay.showDuring(() =>
        this.locationService.getLocationCoordinates({ offText: locationOffText }),
      ));
    if (hasLeft()) return false;
    const refusal = userLocation && whyNotAllowed(userLocation, photoCount);
    this.messages.toast(refusal, 3000, { hasDismissButton });
    if (whyNotAllowed && (!userLocation || refusal)) return false;

    const { savesLocation } = this.options;
    const needsLocation = typeof savesLocation === 'function' ? savesLocation() : savesLocation;
    // Photos from the gallery get no location: they may have been taken anywhere.
    const isFromCamera = source === 'camera';
    const locationSearch =
      isFromCamera && needsLocation && !userLocation ? await this.findLocation() : undefined;
    const guard: CameraGuard = async (open) => {
      const isGone = this.destroyRef.destroyed || screen !== currentUrl();
      if (signal.aborted || isGone || hasLeft() || (!photoToReplace && !this.hasRoom(slot)))
        throw new Cancelled();
      const requestedPhoto = {
        keptAt: draftKey,
        slot,
        taken: new Date(),
        at: isFromCamera ? userLocation : undefined,
      };
      return this.recovery.openCameraSafely(
        requestedPhoto,
        () => rejectOnAbort(open(), signal),
        locationSearch?.answer,
      );
    };
    const image = await this.getImage(source, guard);
    if (!image || signal.aborted) return false;
    const data: PhotoData = {
      image,
      slot,
      taken: new Date(),
      at: isFromCamera ? userLocation : undefined,
      name: source instanceof File ? source.name : undefined,
    };
    const photoLocation = locationSearch?.answer.then((answer) =>
      this.locationService.reportIfMissing(answer),
    );
    if (hasLeft()) data.at ??= await photoLocation;
    if (hasLeft()) {
      const isLost = draftKey && !(await this.recovery.addToFormOrDraft(draftKey, data));
      if (isLost) this.messages.toast(PHOTO_LOST_TEXT, 4000, { outcome: 'failure' });
      return false;
    }
    if (photoToReplace) await this.remove(photoToReplace);
    if (this.destroyRef.destroyed || !this.hasRoom(slot)) return false;
    const photo = this.addToList(data);
    if (photoLocation) photo.locate(photoLocation);
    this.messages.toast(this.options.toastTexts?.().photoTaken, 2000, { outcome: 'success' });
    return true;
  }

  /** Waits while the phone asks for permission: it can't ask for the camera at the same time. */
  private async findLocation() {
    const known = this.locationTracker.recentLocation();
    if (known) return { answer: Promise.resolve(known) };
    const answer = this.devicePosition.getNewLocation();
    if (!(await this.devicePosition.isAllowed())) await this.overlay.showDuring(() => answer);
    return { answer };
  }

  private hasRoom(slot: string): boolean {
    if (!this.isFull() && !(slot && this.findBySlot(slot))) return true;
    const [why, ms] = this.options.tooManyMessage?.() ?? [
      'There is no room for another photo. Remove one first.',
      4000,
    ];
    this.messages.toast(why, ms);
    return false;
  }

  /** Sets the photos that the record already has. */
  setStoredPhotos(stored: (Omit<PhotoData, 'image' | 'url'> & { url: string | null | undefined })[]) {
    const storedPhotos = stored.flatMap(({ url, ...it }) =>
      url ? [new Photo({ ...it, url, image: url }, true)] : [],
    );
    this.list.set([...storedPhotos, ...this.newPhotos()]);
  }

  upload(photo: Photo) {
    photo.upload(this.photoUpload, this.options.toastTexts?.().uploadFailed);
    photo.whenFinished().then(() => {
      const isSeen = photo.data().url && !this.destroyRef.destroyed;
      if (isSeen) this.messages.toast(this.options.toastTexts?.().uploaded, 3000, { outcome: 'success' });
    });
  }

  async remove(photo: Photo) {
    const { deleteStoredPhoto } = this.options;
    if (deleteStoredPhoto && photo.isStored && !(await deleteStoredPhoto(photo.data().image))) return;
    photo.cancelUpload();
    this.removedSlots.add(photo.data().slot);
    this.list.update((all) => all.filter((it) => it !== photo));
  }

  /**
   * Returns the photos once they are uploaded. If one is missing, tells the user, and returns undefined: don't send the
   * form then. `slots`: names of the photos to return. Default: all.
   */
  async prepareToSend(slots?: readonly string[]) {
    const wantedPhotos = () => this.all().filter((it) => !slots || slots.includes(it.data().slot ?? ''));
    const hasArrived = await this.overlay.showDuring(async () => {
      const areTaken = await this.whenPhotosTaken();
      if (areTaken) await Promise.all(wantedPhotos().map((it) => it.whenFinished()));
      return areTaken;
    });
    const isGivenUp = hasArrived === undefined ? this.pendingPhotos.stopWaiting() : !hasArrived;
    if (isGivenUp) {
      const next = this.options.isOptional?.() ? 'Take it again, or send without it.' : 'Take it again.';
      this.messages.toast(`Not sent: no photo came. ${next}`, 5000, { outcome: 'failure' });
      return undefined;
    }
    const photos = wantedPhotos().flatMap((it) => {
      const { url = this.options.attachesFailedPhotos?.() ? it.data().image : undefined, ...data } =
        it.data();
      return url ? [{ url, ...data }] : [];
    });
    if (hasArrived && photos.length === wantedPhotos().length) return photos;
    this.messages.toast('A photo is not uploaded yet. Try again or remove it.', 4000);
    return undefined;
  }

  readonly revision = () => this.newPhotos().map((it) => [it.data().slot, it.data().taken]);

  toDraft(): PhotoData[] {
    return this.newPhotos().map((it) => ({
      ...it.data(),
      url: this.sendsPhotosInline() ? undefined : it.data().url,
    }));
  }

  restore(data: unknown) {
    this.removedSlots.clear();
    for (const photo of this.newPhotos()) photo.cancelUpload();
    this.list.update((all) => all.filter((it) => it.isStored));
    for (const photo of data as PhotoData[]) this.addToList(photo);
  }

  /**
   * Adds a photo that was taken before the form was opened again. Returns false if the user has left the record since.
   */
  async addLatePhoto(photo: PhotoData): Promise<boolean> {
    const draftKey = this.draftKey();
    const isBack = await firstValueFrom(this.isRestored$.pipe(filter(Boolean)), { defaultValue: false });
    if (!isBack || draftKey !== this.draftKey()) return false;
    const latest = insertLatePhoto(
      this.newPhotos().map((it) => it.data()),
      photo,
      this.isFull(),
    );
    const isReplaced = (it: Photo) => !it.isStored && !latest.includes(it.data());
    for (const it of this.newPhotos().filter(isReplaced)) it.cancelUpload();
    this.list.update((all) => all.filter((it) => !isReplaced(it)));
    if (latest.includes(photo)) this.addToList(photo);
    return true;
  }

  private async getImage(source: PhotoSource | File, guard: CameraGuard): Promise<string | undefined> {
    const { size } = this.options;
    if (source instanceof File) {
      return this.photoService.reportIfFailed(async () => {
        const file = await readFile(source, size ?? DEFAULT_PHOTO_SIZE);
        if (!file) this.messages.toast("This file can't be read. Please choose another one.", 4000);
        return file;
      });
    }
    if (source === 'menu') return this.photoService.openImgOptns('', size, guard);
    return source === 'camera'
      ? this.photoService.openCamera(size, guard)
      : this.photoService.openGallery(size, guard);
  }

  private addToList(data: PhotoData): Photo {
    const photo = new Photo(this.sendsPhotosInline() ? { ...data, url: data.image } : data);
    this.list.update((all) => [...all, photo]);
    if (!photo.data().url) this.upload(photo);
    return photo;
  }
}
