import { computed, inject, signal } from '@angular/core';
import { Messages } from '@app/providers/api-service/messages';
import { Cover } from '@app/providers/cover';
import { Fix } from '@app/providers/device/position';
import { PhotoSize } from '@app/providers/device/fit-photo';
import { LocationService } from '@app/providers/location.service';
import { PhotoService } from '@app/providers/photo.service';
import { Photo, PhotoData } from './photo';
import { PhotoUpload } from './photo-upload';

/** The menu lets the user choose between the other two. */
export type PhotoSource = 'gallery' | 'camera' | 'menu';

interface PhotosOptions {
  /** how many there may be, named ones included; a function where the server tells */
  limit?: number | (() => number | undefined);
  /** whether records carry the photos themselves instead of their addresses at the server */
  inline?: boolean;
  /** how large they are, where the usual size won't do */
  size?: PhotoSize;
  /** whether each photo carries the place where it was taken */
  located?: boolean;
  /** Says why no photo may be taken here. The place is then found before the camera opens. */
  refuse?: (here: Fix) => string | undefined;
  /** Whether that holds, where the server tells; else photos are taken anywhere, also where no place is found. */
  fenced?: () => boolean;
  /** what to say when it can't be found because the phone's location is off */
  off?: string;
  /** Removes a photo that came with the record; false keeps it. */
  drop?: (url: string) => Promise<boolean>;
}

/**
 * The photos of a form, shown by `<app-photo-field [of]="photos" />`. Each is uploaded as soon as it is taken.
 * To be made where `inject` works: `readonly photos = new Photos({ limit: 3 })`.
 */
export class Photos {
  private readonly device = inject(PhotoService);
  private readonly location = inject(LocationService);
  private readonly server = inject(PhotoUpload);
  private readonly cover = inject(Cover);
  private readonly messages = inject(Messages);

  private readonly list = signal<readonly Photo[]>([]);
  readonly all = this.list.asReadonly();
  /** Over once every photo is in the list: a phone needs a moment to make one ready. */
  private allIn: Promise<unknown> = Promise.resolve();
  /** The name of the photo that is being taken or made ready. */
  readonly coming = signal<string | undefined>(undefined);
  readonly full = computed(() => {
    const { limit } = this.options;
    return this.list().length >= ((typeof limit === 'function' ? limit() : limit) ?? Infinity);
  });

  constructor(private readonly options: PhotosOptions = {}) {}

  /** The photo of that name. */
  named(slot: string): Photo | undefined {
    return this.list().find((it) => it.data().slot === slot);
  }

  /** Asks the user for one photo; false when there is none, and they know why. */
  take(source: PhotoSource, slot = ''): Promise<boolean> {
    this.coming.set(slot);
    const taken = this.takeOne(source, slot).finally(() => this.coming.set(undefined));
    this.allIn = Promise.allSettled([this.allIn, taken]);
    return taken;
  }

  private async takeOne(source: PhotoSource, slot: string): Promise<boolean> {
    const { fenced, located, inline, off } = this.options;
    const refuse = fenced?.() === false ? undefined : this.options.refuse;
    const at = refuse && (await this.cover.over(() => this.location.getLocationCoordinates({ off })));
    const why = at && refuse(at);
    this.messages.toast(why, 3000);
    if (refuse && (!at || why)) return false;

    const image = await this.open(source);
    // Somebody quick may have opened the camera twice.
    if (!image || this.full() || (slot && this.named(slot))) return false;
    const photo = this.add({ image, url: inline ? image : undefined, slot, taken: new Date(), at });
    if (located && !at) photo.takenAt(this.location.getLocationCoordinates());
    return true;
  }

  /** Shows the photos that came with the record, before the new ones. */
  start(stored: (Omit<PhotoData, 'image'> & { url: string })[]) {
    const added = this.list().filter((it) => !cameWithRecord(it));
    this.list.set([...stored.map((it) => new Photo({ ...it, image: it.url })), ...added]);
  }

  again(photo: Photo) {
    photo.upload(this.server);
  }

  async remove(photo: Photo) {
    const { drop } = this.options;
    if (drop && cameWithRecord(photo) && !(await drop(photo.data().image))) return;
    photo.stop();
    this.list.update((all) => all.filter((it) => it !== photo));
  }

  clear() {
    for (const photo of this.list()) photo.stop();
    this.list.set([]);
  }

  /**
   * Waits for what is still being taken or uploaded. Gives what a record carries, in the order of the photos; or
   * undefined when one of them isn't there, and the user has been told.
   */
  async settled() {
    const waited = await this.cover.over(async () => {
      await this.allIn;
      await Promise.all(this.list().map((it) => it.settled()));
      return true;
    });
    const photos = this.list().flatMap((it) => {
      const { url, ...data } = it.data();
      return url ? [{ url, ...data }] : [];
    });
    if (waited && photos.length === this.list().length) return photos;
    this.messages.toast('A photo is not uploaded yet. Try again or remove it.', 4000);
    return undefined;
  }

  /** The new photos, for a form that may be cut off. */
  held(): unknown {
    return this.list()
      .filter((it) => !cameWithRecord(it))
      .map((it) => it.data());
  }

  restore(held: unknown) {
    this.list.update((all) => all.filter(cameWithRecord));
    for (const data of held as PhotoData[]) this.add(data);
  }

  private open(source: PhotoSource): Promise<string | undefined> {
    const { size } = this.options;
    if (source === 'menu') return this.device.openImgOptns('', size);
    return source === 'camera' ? this.device.openCamera(size) : this.device.openGallery(size);
  }

  private add(data: PhotoData): Photo {
    const photo = new Photo(data);
    this.list.update((all) => [...all, photo]);
    if (!data.url) this.again(photo);
    return photo;
  }
}

const cameWithRecord = (photo: Photo) => !photo.data().image.startsWith('data:');

/** A photo at the server, as records carry it. */
export const uploaded = ({ url }: { url: string }) => ({ url, fl_type: 'image/jpeg', fl_name: '' });

/** A photo that travels inside a record. */
export const inline = ({ url }: { url: string }) => ({ fl_type: 'image/jpeg', base64: url, fl_name: '' });
