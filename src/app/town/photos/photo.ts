import { WritableSignal, computed, signal } from '@angular/core';
import { Fix } from '@app/providers/device/position';
import { typeOf } from './files';
import { PhotoUpload, UploadTexts } from './photo-upload';

/** What is known of a photo. */
export interface PhotoData {
  /** the picture to show: a JPEG as data URL, or the address of one that came with the record */
  image: string;
  /** what the record carries: its address at the server, or the picture itself; missing until it is there */
  url?: string;
  /** what the chosen file was called */
  name?: string;
  /** which of the form's named photos it is */
  slot?: string;
  /** when it was taken: of one that came with the record as the server writes that */
  taken?: Date | string;
  /** where it was taken */
  at?: Fix;
}

/** The photos with one that comes late: it takes the place of an older one, and a newer one stays. */
export function withLate(
  photos: readonly PhotoData[],
  late: PhotoData,
  isFull = false,
): readonly PhotoData[] {
  const timeOf = ({ taken }: PhotoData) => Number(new Date(taken!));
  const alike = photos.filter(({ slot }) => slot === late.slot);
  const inPlace = late.slot || isFull ? alike.at(-1) : undefined;
  const isThere = alike.some((it) => timeOf(it) === timeOf(late));
  if (isThere || (inPlace && timeOf(inPlace) > timeOf(late))) return photos;
  return [...photos.filter((it) => it !== inPlace), late];
}

/** One photo of a form, on its way to the server. */
export class Photo {
  readonly data: WritableSignal<PhotoData>;
  /** How much of it is sent, up to 100; undefined while nobody can tell. */
  readonly percent = signal<number | undefined>(undefined);
  private readonly sending = signal(false);
  readonly state = computed(() => {
    if (this.data().url) return 'ready';
    return this.sending() ? 'uploading' : 'failed';
  });

  /** Whether the place where it was taken is still looked for. */
  readonly placing = signal(false);

  private readonly removed = new AbortController();
  private readonly awaited: Promise<unknown>[] = [];

  constructor(
    data: PhotoData,
    /** Whether it came with the record. */
    readonly isStored = false,
  ) {
    this.data = signal(data);
  }

  upload(server: PhotoUpload, lost?: UploadTexts) {
    this.sending.set(true);
    this.percent.set(undefined);
    const { image } = this.data();
    const stored = server.upload(image, (percent) => this.percent.set(percent), this.removed.signal, lost);
    this.awaited.push(
      stored.then((url) => {
        this.data.update((data) => ({ ...data, url }));
        this.sending.set(false);
      }),
    );
  }

  /** Takes where it was taken as soon as that is known. */
  locate(found: Promise<Fix | undefined>) {
    this.placing.set(true);
    this.awaited.push(
      found.then((at) => {
        this.data.update((data) => ({ ...data, at }));
        this.placing.set(false);
      }),
    );
  }

  /** Gives up its upload. */
  stop() {
    this.removed.abort();
  }

  /** Settles once nothing goes on for it any more. */
  finished(): Promise<unknown> {
    return Promise.all(this.awaited);
  }
}

/** A photo at the server, as records carry it. */
export const uploaded = ({ url, image, name = '' }: { url: string; image?: string; name?: string }) => ({
  url,
  fl_type: typeOf(image),
  fl_name: name,
});

/** A photo that travels inside a record. */
export const inline = ({ url }: { url: string }) => ({ fl_type: 'image/jpeg', base64: url, fl_name: '' });
