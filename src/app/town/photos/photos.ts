import { DestroyRef, computed, inject, signal } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { filter, firstValueFrom } from 'rxjs';
import { Messages, placeNow } from '@app/providers/messages';
import { Cover } from '@app/providers/cover';
import type { Around } from '@app/providers/device/camera';
import { PhotoSize } from '@app/providers/device/fit-photo';
import { Session } from '@app/providers/api-service/session';
import { DevicePosition, Fix } from '@app/providers/device/position';
import { HeldPhotos } from '@app/providers/forms/form-parts';
import { LocationFetchService } from '@app/providers/position/location-fetch.service';
import { LocationService } from '@app/providers/position/location.service';
import { PhotoService, USUAL } from '@app/providers/photo.service';
import { Stopped } from '@app/providers/stopped';
import { readFile } from './files';
import { LatePhoto, NOT_KEPT } from './late-photo';
import { Photo, PhotoData, withLate } from './photo';
import { PhotoUpload, UploadTexts } from './photo-upload';
import { Takes, unlessAborted } from './takes';

/** The menu lets the user choose between the other two. */
export type PhotoSource = 'gallery' | 'camera' | 'menu';

interface PhotosOptions {
  /** how many there may be, named ones included; a function where the server tells */
  limit?: number | (() => number | undefined);
  /** what is said of one more, and how long it stays: the way to add one stays in sight for that */
  full?: () => readonly [text: string, ms: number] | undefined;
  /** whether records carry the photos themselves instead of their addresses at the server; a function where the form tells */
  inline?: boolean | (() => boolean | undefined);
  /** whether they carry them beside their addresses: one that can't be uploaded goes along all the same */
  carried?: () => boolean | undefined;
  /** said once one was taken, and once it is uploaded or isn't */
  texts?: () => { taken?: string; stored?: string; lost?: UploadTexts };
  /** whether a record may go without any: no address tells it from the others then */
  optional?: () => boolean;
  /** how large they are, where the usual size won't do */
  size?: PhotoSize;
  /** whether each photo from the camera carries the place where that was opened; a function where the record tells */
  located?: boolean | (() => boolean | undefined);
  /** Why no photo may be taken at this place, beside so many others. The place is then found before the camera opens. */
  refuse?: (here: Fix, others: number) => string | undefined;
  /** whether the message with that reason has a button "Dismiss" */
  dismiss?: boolean;
  /** Whether `refuse` counts, where the server tells; else photos are taken anywhere, also where no place is found. */
  fenced?: () => boolean;
  /** what to say when the place can't be found because the phone's location is off */
  off?: string;
  /** what people call a photo, where its slot is a key for the app alone */
  nameOf?: (slot: string) => string;
  /** Removes a photo that came with the record; false keeps it. */
  drop?: (url: string) => Promise<boolean>;
}

/**
 * The photos of a form, shown by `<app-photo-field [photos]="photos" />`. Each is uploaded as soon as it is taken.
 * To be made where `inject` works: `readonly photos = new Photos({ limit: 3 })`. In an `Entry` each stays with
 * the record or stage that it was started for, whatever the form shows once it is ready.
 */
export class Photos implements HeldPhotos {
  private readonly device = inject(PhotoService);
  private readonly followed = inject(LocationFetchService);
  private readonly life = inject(DestroyRef);
  private readonly location = inject(LocationService);
  private readonly position = inject(DevicePosition);
  private readonly server = inject(PhotoUpload);
  private readonly session = inject(Session);
  private readonly cover = inject(Cover);
  private readonly messages = inject(Messages);
  private readonly late = inject(LatePhoto);

  private readonly list = signal<readonly Photo[]>([]);
  /** Without those that came with the record. */
  readonly added = computed(() => this.list().filter((it) => !it.isStored));
  /** A colleague may have put another one where the user's own belongs. */
  readonly all = computed((): readonly Photo[] => {
    const slots = this.added().map((it) => it.data().slot);
    return this.list().filter((it) => !it.isStored || !it.data().slot || !slots.includes(it.data().slot));
  });
  readonly keptAt = signal('');
  readonly isBack = signal(false);
  private readonly isBack$ = toObservable(this.isBack);
  private readonly takes = new Takes(this.keptAt);
  /** The names of those that are being taken or made ready. */
  readonly coming = this.takes.slots;
  readonly busy = computed(() => this.coming().length > 0);
  /** Whether one should soon be there. */
  readonly expected = computed(() => this.takes.expected() > 0);
  readonly addresses = () => {
    const { optional } = this.options;
    if (this.isInline() || !this.limit() || (optional?.() && !this.list().length)) return undefined;
    return this.list().flatMap((it) => (it.isStored ? [] : (it.data().url ?? [])));
  };
  readonly arrival = () => this.takes.arrival();
  private readonly limit = computed(() => {
    const { limit } = this.options;
    return (typeof limit === 'function' ? limit() : limit) ?? Infinity;
  });
  readonly full = computed(() => this.all().length >= this.limit());
  /** Whether the way to add one goes once there are as many as there may be. */
  readonly endsFull = computed(() => !this.options.full?.());
  /** The names of those that the user has taken away since the form began. */
  readonly removed = new Set<string | undefined>();

  constructor(private readonly options: PhotosOptions = {}) {
    this.late.open.add(this);
    this.life.onDestroy(() => {
      this.late.open.delete(this);
      // What is kept of them is uploaded when it comes back.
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

  /** The photo of that name. */
  named(slot: string): Photo | undefined {
    return this.all().find((it) => it.data().slot === slot);
  }

  /**
   * Asks the user for one photo, of which there may be one of each name; `old` makes room for it. False when none has come
   * in, and they know why.
   */
  async take(source: PhotoSource | File, slot = '', old?: Photo): Promise<boolean> {
    const others = this.all().length + this.takes.expected();
    return this.takes.run(slot, (signal) => this.takeOne(source, slot, others, signal, old));
  }

  private async takeOne(
    source: PhotoSource | File,
    slot: string,
    others: number,
    signal: AbortSignal,
    old?: Photo,
  ): Promise<boolean> {
    const keptAt = this.keptAt();
    const screen = placeNow();
    const { login } = this.session;
    // A form that the session has taken away waits for the next login.
    const isCutOff = () => this.life.destroyed && login !== this.session.login;
    const hasLeft = () => keptAt !== this.keptAt() || isCutOff();
    if (!old && !this.hasRoom(slot)) return false;
    const { dismiss, fenced, off } = this.options;
    const refuse = fenced?.() === false ? undefined : this.options.refuse;
    const at = refuse && (await this.cover.over(() => this.location.getLocationCoordinates({ off })));
    if (hasLeft()) return false;
    const why = at && refuse(at, others);
    this.messages.toast(why, 3000, { dismiss });
    if (refuse && (!at || why)) return false;

    const { located } = this.options;
    const isLocated = typeof located === 'function' ? located() : located;
    // Nobody knows where one from the gallery was taken.
    const isHere = source === 'camera';
    const place = isHere && isLocated && !at ? await this.placeOfNow() : undefined;
    const around: Around = async (open) => {
      const isGone = this.life.destroyed || screen !== placeNow();
      // Another photo may have come first.
      if (signal.aborted || isGone || hasLeft() || (!old && !this.hasRoom(slot))) throw new Stopped();
      const wanted = { keptAt, slot, taken: new Date(), at: isHere ? at : undefined };
      return this.late.during(wanted, () => unlessAborted(open(), signal), place?.answer);
    };
    const image = await this.open(source, around);
    if (!image || signal.aborted) return false;
    const data: PhotoData = {
      image,
      slot,
      taken: new Date(),
      at: isHere ? at : undefined,
      name: source instanceof File ? source.name : undefined,
    };
    const found = place?.answer.then((answer) => this.location.orTell(answer));
    if (hasLeft()) data.at ??= await found;
    if (hasLeft()) {
      const isLost = keptAt && !(await this.late.keepFor(keptAt, data));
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

  /** The phone asks for one permission at a time: the camera's comes after that for the position. */
  private async placeOfNow() {
    const still = this.followed.stillAt();
    if (still) return { answer: Promise.resolve(still) };
    const answer = this.position.ownFix();
    if (!(await this.position.isAllowed())) await this.cover.over(() => answer);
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

  /** Shows the photos that came with the record, before the new ones. */
  start(stored: (Omit<PhotoData, 'image' | 'url'> & { url: string | null | undefined })[]) {
    const there = stored.flatMap(({ url, ...it }) =>
      url ? [new Photo({ ...it, url, image: url }, true)] : [],
    );
    this.list.set([...there, ...this.added()]);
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
   * Waits for what is still being taken or uploaded. Gives what a record carries, in the order of the photos; or
   * undefined when one of them isn't there, and the user has been told. `slots` leaves out those of names that
   * the form doesn't ask for any more.
   */
  async settled(slots?: readonly string[]) {
    const wanted = () => this.all().filter((it) => !slots || slots.includes(it.data().slot ?? ''));
    const waited = await this.cover.over(async () => {
      const isIn = await this.arrival();
      if (isIn) await Promise.all(wanted().map((it) => it.finished()));
      return isIn;
    });
    // Who has stopped waiting gives up what is still on its way.
    const isGivenUp = waited === undefined ? this.takes.giveUp() : !waited;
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

  /** Changes as the user adds or removes a photo, not as one is uploaded. */
  readonly mark = () => this.added().map((it) => [it.data().slot, it.data().taken]);

  /** The new photos, for a form that may be cut off. One that records carry themselves is kept once. */
  held(): PhotoData[] {
    return this.added().map((it) => ({ ...it.data(), url: this.isInline() ? undefined : it.data().url }));
  }

  restore(held: unknown) {
    this.removed.clear();
    for (const photo of this.added()) photo.stop();
    this.list.update((all) => all.filter((it) => it.isStored));
    for (const data of held as PhotoData[]) this.add(data);
  }

  /** Takes in a photo that comes late, once all that was kept is back. */
  async receive(photo: PhotoData): Promise<boolean> {
    const keptAt = this.keptAt();
    const isBack = await firstValueFrom(this.isBack$.pipe(filter(Boolean)), { defaultValue: false });
    if (!isBack || keptAt !== this.keptAt()) return false;
    const its = withLate(
      this.added().map((it) => it.data()),
      photo,
      this.full(),
    );
    const isGone = (it: Photo) => !it.isStored && !its.includes(it.data());
    for (const it of this.added().filter(isGone)) it.stop();
    this.list.update((all) => all.filter((it) => !isGone(it)));
    if (its.includes(photo)) this.add(photo);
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
