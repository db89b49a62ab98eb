import { WritableSignal, computed, signal } from '@angular/core';
import { Fix } from '@app/providers/device/position';
import { typeOf } from './files';
import { PhotoUpload, UploadTexts } from './photo-upload';

/** A photo or document in a form. */
export interface PhotoData {
  /** the picture as data URL, or the address of a photo that the server already has */
  image: string;
  /** what the record stores after the upload, usually the photo's address */
  url?: string;
  /** the name of the chosen file */
  name?: string;
  /** the photo's name in the form, such as "Before" */
  slot?: string;
  /** when the photo was taken; a text if the time comes from the server */
  taken?: Date | string;
  at?: Fix;
}

/** Adds a photo that arrives late, for example because the phone had closed the app. */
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
  /** Upload progress; undefined while it isn't known. */
  readonly percent = signal<number | undefined>(undefined);
  private readonly sending = signal(false);
  readonly state = computed(() => {
    if (this.data().url) return 'ready';
    return this.sending() ? 'uploading' : 'failed';
  });

  /** Whether the photo's location is still being found. */
  readonly placing = signal(false);

  private readonly removed = new AbortController();
  private readonly pending: Promise<unknown>[] = [];

  constructor(
    data: PhotoData,
    /** Whether the photo came with the record. */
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

  locate(found: Promise<Fix | undefined>) {
    this.placing.set(true);
    this.pending.push(
      found.then((at) => {
        this.data.update((data) => ({ ...data, at }));
        this.placing.set(false);
      }),
    );
  }

  stop() {
    this.removed.abort();
  }

  /** Settles once the upload and the search for the location have ended. */
  finished(): Promise<unknown> {
    return Promise.all(this.pending);
  }
}

/** Returns what a record stores of an uploaded photo. */
export const uploaded = ({ url, image, name = '' }: { url: string; image?: string; name?: string }) => ({
  url,
  fl_type: typeOf(image),
  fl_name: name,
});

/** A photo for requests that contain the picture itself, not its address. */
export const inline = ({ url }: { url: string }) => ({ fl_type: 'image/jpeg', base64: url, fl_name: '' });
