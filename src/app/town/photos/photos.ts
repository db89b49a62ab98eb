import { DestroyRef, computed, inject, signal } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { filter, firstValueFrom } from 'rxjs';
import { Messages, placeNow } from '@app/providers/messages';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import type { Around } from '@app/providers/device/camera';
import { PhotoSize } from '@app/providers/device/fit-photo';
import { Session } from '@app/providers/api-service/session';
import { DevicePosition, Fix } from '@app/providers/device/position';
import { DraftPhotos } from '@app/providers/forms/form-parts';
import { LocationFetchService } from '@app/providers/position/location-fetch.service';
import { LocationService } from '@app/providers/position/location.service';
import { PhotoService, USUAL } from '@app/providers/photo.service';
import { Cancelled } from '@app/providers/cancelled';
import { readFile } from './files';
import { NOT_KEPT, PhotoRecovery } from './photo-recovery';
import { Photo, PhotoData, withLate } from './photo';
import { PhotoUpload, UploadTexts } from './photo-upload';
import { PendingPhotos, unlessAborted } from './pending-photos';

export type PhotoSource = 'gallery' | 'camera' | 'menu';

interface PhotosOptions {
  limit?: number | (() => number | undefined);
  /** Message for a tap on "Add photo" once there are `limit` photos. Default: the button disappears. */
  full?: () => readonly [text: string, ms: number] | undefined;
  /** Whether the request contains the pictures themselves, not their addresses. */
  inline?: boolean | (() => boolean | undefined);
  /** Whether to send the picture with the form if its upload has failed. */
  carried?: () => boolean | undefined;
  /** Messages after a photo was taken, was uploaded (`stored`) or failed to upload (`lost`). */
  texts?: () => { taken?: string; stored?: string; lost?: UploadTexts };
  /** Whether the form can be sent without photos. */
  optional?: () => boolean;
  size?: PhotoSize;
  /** Whether photos from the camera are saved with their location. */
  located?: boolean | (() => boolean | undefined);
  /** Returns a message if no photo can be taken `here`, for example too far from the place of work. */
  refuse?: (here: Fix, photoCount: number) => string | undefined;
  dismiss?: boolean;
  /** Return false to allow photos everywhere, without asking `refuse`. */
  fenced?: () => boolean;
  /** Message if location is switched off on the phone. */
  off?: string;
  /** Returns the name to show for a `slot`. Default: the slot itself. */
  nameOf?: (slot: string) => string;
  /** Called when the user removes a photo that came with the record. Return false to keep the photo. */
  drop?: (url: string) => Promise<boolean>;
}

/**
 * The photos of a form. Create them in an injection context, and show them in an `<app-photo-field>`:
 *
 *     readonly photos = new Photos({ limit: 3 }); // in the template: <app-photo-field [photos]="photos" />
 *
 * Each photo is uploaded as soon as it is taken. Before the form is sent, `readyToSend()` waits for the uploads, and
 * returns what to save in the record. As a part of a `DraftForm`, photos are stored with its draft.
 *
 * docs/sending.md explains how photos help to find a new record after a lost reply.
 */
export class Photos implements DraftPhotos {
  private readonly device = inject(PhotoService);
  private readonly followed = inject(LocationFetchService);
  private readonly life = inject(DestroyRef);
  private readonly location = inject(LocationService);
  private readonly position = inject(DevicePosition);
  private readonly server = inject(PhotoUpload);
  private readonly session = inject(Session);
  private readonly overlay = inject(LoadingOverlay);
  private readonly messages = inject(Messages);
  private readonly recovery = inject(PhotoRecovery);

  private readonly list = signal<readonly Photo[]>([]);
  readonly added = computed(() => this.list().filter((it) => !it.isStored));
  /** A new photo hides the record's photo of the same name, such as "Before". */
  readonly all = computed((): readonly Photo[] => {
    const slots = this.added().map((it) => it.data().slot);
    return this.list().filter((it) => !it.isStored || !it.data().slot || !slots.includes(it.data().slot));
  });
  readonly draftKey = signal('');
  readonly isRestored = signal(false);
  private readonly isBack$ = toObservable(this.isRestored);
  private readonly pendingPhotos = new PendingPhotos(this.draftKey);
  /** Names of the photos that are still being taken. */
  readonly coming = this.pendingPhotos.slots;
  readonly busy = computed(() => this.coming().length > 0);
  /** Whether the camera may still return a photo. If not, the user has probably cancelled. */
  readonly expected = computed(() => this.pendingPhotos.expected() > 0);
  readonly addresses = () =>
    this.isInline() ? [] : this.list().flatMap((it) => (it.isStored ? [] : (it.data().url ?? [])));
  readonly arrival = () => this.pendingPhotos.arrival();
  private readonly limit = computed(() => {
    const { limit } = this.options;
    return (typeof limit === 'function' ? limit() : limit) ?? Infinity;
  });
  readonly full = computed(() => this.all().length >= this.limit());
  /** Whether the button to add a photo disappears at the limit. */
  readonly endsFull = computed(() => !this.options.full?.());
  /** Names of the photos that the user has removed. */
  readonly removed = new Set<string | undefined>();

  constructor(private readonly options: PhotosOptions = {}) {
    this.recovery.open.add(this);
    this.life.onDestroy(() => {
      this.recovery.open.delete(this);
      for (const photo of this.list()) photo.stop();
    });
  }

  private isInline() {
    const { inline } = this.options;
    return typeof inline === 'function' ? inline() : inline;
  }

  nameOf({ slot = '' }: PhotoData): string {
    return this.options.nameOf?.(slot) ?? slot;
  }

  named(slot: string): Photo | undefined {
    return this.all().find((it) => it.data().slot === slot);
  }

  /** Returns whether a photo was added. `old`: the photo to replace. */
  async take(source: PhotoSource | File, slot = '', old?: Photo): Promise<boolean> {
    const others = this.all().length + this.pendingPhotos.expected();
    return this.pendingPhotos.run(slot, (signal) => this.takeOne(source, slot, others, signal, old));
  }

  private async takeOne(
    source: PhotoSource | File,
    slot: string,
    others: number,
    signal: AbortSignal,
    old?: Photo,
  ): Promise<boolean> {
    const draftKey = this.draftKey();
    const screen = placeNow();
    const { login } = this.session;
    // The session may end while the photo is being taken. The photo then goes into the draft.
    const isCutOff = () => this.life.destroyed && login !== this.session.login;
    const hasLeft = () => draftKey !== this.draftKey() || isCutOff();
    if (!old && !this.hasRoom(slot)) return false;
    const { dismiss, fenced, off } = this.options;
    const refuse = fenced?.() === false ? undefined : this.options.refuse;
    const at = refuse && (await this.overlay.showDuring(() => this.location.getLocationCoordinates({ off })));
    if (hasLeft()) return false;
    const why = at && refuse(at, others);
    this.messages.toast(why, 3000, { dismiss });
    if (refuse && (!at || why)) return false;

    const { located } = this.options;
    const isLocated = typeof located === 'function' ? located() : located;
    // Photos from the gallery get no location: they may have been taken anywhere.
    const isFromCamera = source === 'camera';
    const search = isFromCamera && isLocated && !at ? await this.findLocation() : undefined;
    const around: Around = async (open) => {
      const isGone = this.life.destroyed || screen !== placeNow();
      if (signal.aborted || isGone || hasLeft() || (!old && !this.hasRoom(slot))) throw new Cancelled();
      const wanted = { keptAt: draftKey, slot, taken: new Date(), at: isFromCamera ? at : undefined };
      return this.recovery.during(wanted, () => unlessAborted(open(), signal), search?.answer);
    };
    const image = await this.open(source, around);
    if (!image || signal.aborted) return false;
    const data: PhotoData = {
      image,
      slot,
      taken: new Date(),
      at: isFromCamera ? at : undefined,
      name: source instanceof File ? source.name : undefined,
    };
    const found = search?.answer.then((answer) => this.location.orTell(answer));
    if (hasLeft()) data.at ??= await found;
    if (hasLeft()) {
      const isLost = draftKey && !(await this.recovery.keepFor(draftKey, data));
      if (isLost) this.messages.toast(NOT_KEPT, 4000, { outcome: 'failure' });
      return false;
    }
    if (old) await this.remove(old);
    if (this.life.destroyed || !this.hasRoom(slot)) return false;
    const photo = this.add(data);
    if (found) photo.locate(found);
    this.messages.toast(this.options.texts?.().taken, 2000, { outcome: 'success' });
    return true;
  }

  /** Waits while the phone asks for permission: it can't ask for the camera at the same time. */
  private async findLocation() {
    const known = this.followed.stillAt();
    if (known) return { answer: Promise.resolve(known) };
    const answer = this.position.ownFix();
    if (!(await this.position.isAllowed())) await this.overlay.showDuring(() => answer);
    return { answer };
  }

  private hasRoom(slot: string): boolean {
    if (!this.full() && !(slot && this.named(slot))) return true;
    const [why, ms] = this.options.full?.() ?? [
      'There is no room for another photo. Remove one first.',
      4000,
    ];
    this.messages.toast(why, ms);
    return false;
  }

  /** Sets the photos that the record already has. */
  start(stored: (Omit<PhotoData, 'image' | 'url'> & { url: string | null | undefined })[]) {
    const storedPhotos = stored.flatMap(({ url, ...it }) =>
      url ? [new Photo({ ...it, url, image: url }, true)] : [],
    );
    this.list.set([...storedPhotos, ...this.added()]);
  }

  upload(photo: Photo) {
    photo.upload(this.server, this.options.texts?.().lost);
    photo.finished().then(() => {
      const isSeen = photo.data().url && !this.life.destroyed;
      if (isSeen) this.messages.toast(this.options.texts?.().stored, 3000, { outcome: 'success' });
    });
  }

  async remove(photo: Photo) {
    const { drop } = this.options;
    if (drop && photo.isStored && !(await drop(photo.data().image))) return;
    photo.stop();
    this.removed.add(photo.data().slot);
    this.list.update((all) => all.filter((it) => it !== photo));
  }

  /**
   * Returns the photos once they are uploaded. If one is missing, tells the user, and returns undefined: don't send the
   * form then. `slots`: names of the photos to return. Default: all.
   */
  async readyToSend(slots?: readonly string[]) {
    const wanted = () => this.all().filter((it) => !slots || slots.includes(it.data().slot ?? ''));
    const waited = await this.overlay.showDuring(async () => {
      const hasArrived = await this.arrival();
      if (hasArrived) await Promise.all(wanted().map((it) => it.finished()));
      return hasArrived;
    });
    const isGivenUp = waited === undefined ? this.pendingPhotos.giveUp() : !waited;
    if (isGivenUp) {
      const next = this.options.optional?.() ? 'Take it again, or send without it.' : 'Take it again.';
      this.messages.toast(`Not sent: no photo came. ${next}`, 5000, { outcome: 'failure' });
      return undefined;
    }
    const photos = wanted().flatMap((it) => {
      const { url = this.options.carried?.() ? it.data().image : undefined, ...data } = it.data();
      return url ? [{ url, ...data }] : [];
    });
    if (waited && photos.length === wanted().length) return photos;
    this.messages.toast('A photo is not uploaded yet. Try again or remove it.', 4000);
    return undefined;
  }

  readonly mark = () => this.added().map((it) => [it.data().slot, it.data().taken]);

  toDraft(): PhotoData[] {
    return this.added().map((it) => ({ ...it.data(), url: this.isInline() ? undefined : it.data().url }));
  }

  restore(data: unknown) {
    this.removed.clear();
    for (const photo of this.added()) photo.stop();
    this.list.update((all) => all.filter((it) => it.isStored));
    for (const photo of data as PhotoData[]) this.add(photo);
  }

  /**
   * Adds a photo that was taken before the form was opened again. Returns false if the user has left the record since.
   */
  async receive(photo: PhotoData): Promise<boolean> {
    const draftKey = this.draftKey();
    const isBack = await firstValueFrom(this.isBack$.pipe(filter(Boolean)), { defaultValue: false });
    if (!isBack || draftKey !== this.draftKey()) return false;
    const latest = withLate(
      this.added().map((it) => it.data()),
      photo,
      this.full(),
    );
    const isReplaced = (it: Photo) => !it.isStored && !latest.includes(it.data());
    for (const it of this.added().filter(isReplaced)) it.stop();
    this.list.update((all) => all.filter((it) => !isReplaced(it)));
    if (latest.includes(photo)) this.add(photo);
    return true;
  }

  private async open(source: PhotoSource | File, around: Around): Promise<string | undefined> {
    const { size } = this.options;
    if (source instanceof File) {
      return this.device.orTell(async () => {
        const file = await readFile(source, size ?? USUAL);
        if (!file) this.messages.toast("This file can't be read. Please choose another one.", 4000);
        return file;
      });
    }
    if (source === 'menu') return this.device.openImgOptns('', size, around);
    return source === 'camera' ? this.device.openCamera(size, around) : this.device.openGallery(size, around);
  }

  private add(data: PhotoData): Photo {
    const photo = new Photo(this.isInline() ? { ...data, url: data.image } : data);
    this.list.update((all) => [...all, photo]);
    if (!photo.data().url) this.upload(photo);
    return photo;
  }
}
