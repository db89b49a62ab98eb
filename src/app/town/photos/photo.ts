import { WritableSignal, computed, signal } from '@angular/core';
import { Fix } from '@app/providers/device/position';
import { typeOf } from './files';
import { PhotoUpload, UploadTexts } from './photo-upload';

/** A photo or document in a form, with its name, time and location. */
export interface PhotoData {
  /** the picture or document as a data URL. For a photo that came with the record: its address on the server */
  image: string;
  /** what the record stores: the photo's address on the server, or the picture itself; undefined before the upload */
  url?: string;
  /** the name of the chosen file */
  name?: string;
  /** the photo's name in a form that asks for several, such as "Before" */
  slot?: string;
  /** when it was taken. If the record already has the photo, this is the date and time as the server writes it */
  taken?: Date | string;
  /** where it was taken */
  at?: Fix;
}

/**
 * Adds a photo that arrived late, for example after a restart. If there is no room, it replaces an older photo, but
 * never a newer one.
 */
export function withLate(
  photos: readonly PhotoData[],
  late: PhotoData,
  isFull = false,
): readonly PhotoData[] {
  const timeOf = ({ taken }: PhotoData) => Number(new Date(taken!));
  const inSameSlot = photos.filter(({ slot }) => slot === late.slot);
  const replaced = late.slot || isFull ? inSameSlot.at(-1) : undefined;
  const isAlreadyAdded = inSameSlot.some((it) => timeOf(it) === timeOf(late));
  if (isAlreadyAdded || (replaced && timeOf(replaced) > timeOf(late))) return photos;
  return [...photos.filter((it) => it !== replaced), late];
}

/** One photo of a form, with the state of its upload. */
export class Photo {
  readonly data: WritableSignal<PhotoData>;
  /** The progress of the upload, from 0 to 100; undefined while it isn't known. */
  readonly percent = signal<number | undefined>(undefined);
  private readonly sending = signal(false);
  readonly state = computed(() => {
    if (this.data().url) return 'ready';
    return this.sending() ? 'uploading' : 'failed';
  });

  /** Whether the app is still finding the location where the photo was taken. */
  readonly placing = signal(false);

  private readonly removed = new AbortController();
  private readonly pending: Promise<unknown>[] = [];

  constructor(
    data: PhotoData,
    /** Whether the photo came with the record. If not, the user has added it. */
    readonly isStored = false,
  ) {
    this.data = signal(data);
  }

  upload(server: PhotoUpload, texts?: UploadTexts) {
    this.sending.set(true);
    this.percent.set(undefined);
    const { image } = this.data();
    const stored = server.upload(image, (percent) => this.percent.set(percent), this.removed.signal, texts);
    this.pending.push(
      stored.then((url) => {
        this.data.update((data) => ({ ...data, url }));
        this.sending.set(false);
      }),
    );
  }

  /** Adds the location where the photo was taken, once it is found. */
  locate(found: Promise<Fix | undefined>) {
    this.placing.set(true);
    this.pending.push(
      found.then((at) => {
        this.data.update((data) => ({ ...data, at }));
        this.placing.set(false);
      }),
    );
  }

  /** Aborts the upload: the user has removed the photo, or the form is closed. */
  stop() {
    this.removed.abort();
  }

  /** Settles once the upload and the search for the location have ended. */
  finished(): Promise<unknown> {
    return Promise.all(this.pending);
  }
}

/** Returns what a record stores of an uploaded photo: its address, type and name. */
export const uploaded = ({ url, image, name = '' }: { url: string; image?: string; name?: string }) => ({
  url,
  fl_type: typeOf(image),
  fl_name: name,
});

/** Describes a photo for a request that contains the picture itself. `url` is then a data URL, not an address. */
export const inline = ({ url }: { url: string }) => ({ fl_type: 'image/jpeg', base64: url, fl_name: '' });
