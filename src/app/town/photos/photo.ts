import { WritableSignal, computed, signal } from '@angular/core';
import { Fix } from '@app/providers/device/position';
import { mimeTypeOf } from './files';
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
export function insertLatePhoto(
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
  readonly uploadPercent = signal<number | undefined>(undefined);
  private readonly isUploading = signal(false);
  readonly state = computed(() => {
    if (this.data().url) return 'ready';
    return this.isUploading() ? 'uploading' : 'failed';
  });

  /** Whether the photo's location is still being found. */
  readonly isLocating = signal(false);

  private readonly abortController = new AbortController();
  private readonly pendingTasks: Promise<unknown>[] = [];

  constructor(
    data: PhotoData,
    /** Whether the photo came with the record. */
    readonly isStored = false,
  ) {
    this.data = signal(data);
  }

  upload(photoUpload: PhotoUpload, texts?: UploadTexts) {
    this.isUploading.set(true);
    this.uploadPercent.set(undefined);
    const { image } = this.data();
    const stored = photoUpload.upload(
      image,
      (uploadPercent) => this.uploadPercent.set(uploadPercent),
      this.abortController.signal,
      texts,
    );
    this.pendingTasks.push(
      stored.then((url) => {
        this.data.update((data) => ({ ...data, url }));
        this.isUploading.set(false);
      }),
    );
  }

  locate(found: Promise<Fix | undefined>) {
    this.isLocating.set(true);
    this.pendingTasks.push(
      found.then((at) => {
        this.data.update((data) => ({ ...data, at }));
        this.isLocating.set(false);
      }),
    );
  }

  cancelUpload() {
    this.abortController.abort();
  }

  /** Settles once the upload and the search for the location have ended. */
  whenFinished(): Promise<unknown> {
    return Promise.all(this.pendingTasks);
  }
}

/** Returns what a record stores of an uploaded photo. */
export const toUploadedFile = ({
  url,
  image,
  name = '',
}: {
  url: string;
  image?: string;
  name?: string;
}) => ({
  url,
  fl_type: mimeTypeOf(image),
  fl_name: name,
});

/** A photo for requests that contain the picture itself, not its address. */
export const toInlineFile = ({ url }: { url: string }) => ({
  fl_type: 'image/jpeg',
  base64: url,
  fl_name: '',
});
