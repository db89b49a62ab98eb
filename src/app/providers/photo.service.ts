import { Injectable, inject } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { addIcons } from 'ionicons';
import { camera, image } from 'ionicons/icons';
import { environment } from '../../environments/environment';
import { DeviceCamera } from './device/camera';

addIcons({ camera, image });

/** Takes the photo, a JPEG as data URL. It is never called with an error. */
export type PhotoCallback = (error: null, imageUrl: string) => void;

/**
 * One photo from the camera or the photo library. When the user gives up, the callback isn't called and
 * the promise fails. Builds that aren't production hand out a test photo.
 */
@Injectable({ providedIn: 'root' })
export class PhotoService {
  private readonly device = inject(DeviceCamera);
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
    const givenUp = () => undefined;
    const sheet = await this.sheets.create({
      header: `Choose ${lbl_nm} image from`,
      buttons: [
        { text: 'Gallery', icon: 'image', handler: () => void this.openGallery(take).catch(givenUp) },
        { text: 'Camera', icon: 'camera', handler: () => void this.openCamera(take).catch(givenUp) },
      ],
    });
    await sheet.present();
  }

  private async hand(clbk: PhotoCallback, ask: () => Promise<Blob>) {
    if (environment.production) clbk(null, await asJpeg(await ask()));
    else clbk(null, (await import('./device/test-photo')).TEST_JPEG_IMAGE);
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
