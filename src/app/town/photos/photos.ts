import { WritableSignal, computed, inject, signal } from '@angular/core';
import { Ask } from '../../providers/api-service/ask';
import { Messages } from '../../providers/api-service/messages';
import { PhotoCallback, PhotoService } from '../../providers/photo.service';
import { PhotoUpload } from './photo-upload';

export type PhotoSource = 'gallery' | 'camera';

export interface Photo {
  /** a JPEG as data URL */
  image: string;
  state: WritableSignal<'uploading' | 'failed' | 'ready'>;
  /** what a record carries for it, once it is ready */
  result: Promise<string | undefined>;
}

interface PhotosOptions {
  /** how many there may be */
  limit?: number;
  /** whether records carry the photos themselves instead of their addresses at the server */
  inline?: boolean;
}

/**
 * The photos of a form, shown by `<app-photo-field [of]="photos">`. Each is uploaded as soon as it is
 * added. To be made where `inject` works: `readonly photos = new Photos({ limit: 3 })`.
 */
export class Photos {
  private readonly device = inject(PhotoService);
  private readonly server = inject(PhotoUpload);
  private readonly ask = inject(Ask);
  private readonly messages = inject(Messages);

  private readonly list = signal<readonly Photo[]>([]);
  readonly all = this.list.asReadonly();
  readonly full = computed(() => this.list().length >= (this.options.limit ?? Infinity));

  constructor(private readonly options: PhotosOptions = {}) {}

  /** Asks the user for one photo; false when they give up. */
  take(source: PhotoSource): Promise<boolean> {
    const add: PhotoCallback = (_, image) => this.add(image);
    const taken = source === 'camera' ? this.device.openCamera(add) : this.device.openGallery(add);
    return taken.then(
      () => true,
      () => false,
    );
  }

  add(image: string) {
    const photo: Photo = { image, state: signal('ready'), result: Promise.resolve(image) };
    this.list.update((all) => [...all, photo]);
    if (!this.options.inline) this.upload(photo);
  }

  upload(photo: Photo) {
    photo.state.set('uploading');
    photo.result = this.server.upload(photo.image);
    photo.result.then((address) => photo.state.set(address ? 'ready' : 'failed'));
  }

  remove(photo: Photo) {
    this.list.update((all) => all.filter((it) => it !== photo));
  }

  clear() {
    this.list.set([]);
  }

  /**
   * Waits for what is still being uploaded. Gives what a record carries, in the order of the photos; or
   * undefined when one of them isn't there, and the user has been told.
   */
  async settled(): Promise<string[] | undefined> {
    const results = await this.ask.cover(Promise.all(this.list().map(({ result }) => result)));
    if (results.every((it) => it !== undefined)) return results;
    this.messages.toast('A photo is not uploaded yet. Try again or remove it.', 4000);
    return undefined;
  }
}

/** A photo at the server, as records carry it. */
export const uploaded = (url: string) => ({ url, fl_type: 'image/jpeg', fl_name: '' });

/** A photo that travels inside a record. */
export const inline = (base64: string) => ({ fl_type: 'image/jpeg', base64, fl_name: '' });
