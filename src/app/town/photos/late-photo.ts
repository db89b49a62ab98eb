import { Injectable, inject } from '@angular/core';
import { KeyValueStore } from '@app/providers/device/key-value-store';
import { Messages } from '@app/providers/messages';
import { PhotoService } from '@app/providers/photo.service';
import { PhotoSize } from '@app/providers/device/fit-photo';
import { PhotoData } from './photo';

/** What the camera is open for: where the photo is kept, and what is known of it. */
interface Wanted extends Omit<PhotoData, 'image' | 'url'> {
  keptAt: string;
  size?: PhotoSize;
}

const WANTED = 'wanted photo';

/** Android may end the app while the camera is open. It hands the photo over at the next start. */
@Injectable({ providedIn: 'root' })
export class LatePhoto {
  private readonly device = inject(PhotoService);
  private readonly messages = inject(Messages);
  private readonly store = inject(KeyValueStore);

  follow() {
    this.device.onLate(async (read) => {
      const wanted = await this.store.get<Wanted>(WANTED);
      this.store.remove(WANTED);
      if (!wanted) return;
      const { keptAt, size, ...data } = wanted;
      await this.keepFor(keptAt, { ...data, image: await read(size), taken: new Date() });
      this.messages.toast('Your photo is kept. Open its form again to go on.', 8000, { outcome: 'news' });
    });
  }

  /** Notes what a photo is for, as long as that is being taken. */
  async during<T>(wanted: Wanted, open: () => Promise<T>): Promise<T> {
    if (wanted.keptAt) this.store.set(WANTED, wanted);
    try {
      return await open();
    } finally {
      this.store.remove(WANTED);
    }
  }

  /** Lays a photo to those of a record that no form shows now. They come back with it. */
  async keepFor(keptAt: string, photo: PhotoData) {
    if (!keptAt) return;
    const kept = (await this.store.get<PhotoData[]>(keptAt)) ?? [];
    await this.store.set(keptAt, [...kept, photo]);
  }
}
