import { Injectable, inject } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { addIcons } from 'ionicons';
import { camera, image } from 'ionicons/icons';
import { environment } from '../../environments/environment';
import { Messages } from './api-service/messages';
import { DeviceCamera, whyNoPhoto } from './device/camera';

addIcons({ camera, image });

/** Takes the photo, a JPEG as data URL. It is never called with an error. */
export type PhotoCallback = (error: null, imageUrl: string) => void;

/**
 * One photo from the camera or the photo library. When there is none, the callback isn't called and the
 * promise fails; the user has been told, unless they gave up. Builds that aren't production hand out a
 * test photo.
 */
@Injectable({ providedIn: 'root' })
export class PhotoService {
  private readonly device = inject(DeviceCamera);
  private readonly messages = inject(Messages);
  private readonly sheets = inject(ActionSheetController);

  openCamera(clbk: PhotoCallback) {
    return this.hand(clbk, () => this.device.take());
  }

  openGallery(clbk: PhotoCallback) {
    return this.hand(clbk, () => this.device.choose());
  }

  /** Lets the user choose between the two. */
  async openImgOptns(lbl_nm: string, calbk: (imageUrl: string) => void) {
    const take: PhotoCallback = (_, photo) => calbk(photo);
    const none = () => undefined;
    const sheet = await this.sheets.create({
      header: `Choose ${lbl_nm} image from`,
      buttons: [
        { text: 'Gallery', icon: 'image', handler: () => void this.openGallery(take).catch(none) },
        { text: 'Camera', icon: 'camera', handler: () => void this.openCamera(take).catch(none) },
      ],
    });
    await sheet.present();
  }

  private async hand(clbk: PhotoCallback, ask: () => Promise<Blob>) {
    if (!environment.production) return clbk(null, (await import('./device/test-photo')).TEST_JPEG_IMAGE);
    const photo = await ask()
      .then(asJpeg)
      .catch((error) => {
        this.messages.toast(whyNoPhoto(error), 4000, { dismiss: true });
        throw error;
      });
    clbk(null, photo);
  }
}

/** The server takes every photo for a JPEG. */
async function asJpeg(file: Blob): Promise<string> {
  const url = await new Promise<string>((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });
  return url.replace(/^[^,]*/, 'data:image/jpeg;base64');
}
