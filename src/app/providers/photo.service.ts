import { Injectable, inject } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { addIcons } from '@app/providers/icons';
import camera from '@icons/camera.svg';
import image from '@icons/image.svg';
import { environment } from '@environment';
import { Messages } from './messages';
import { Around, DeviceCamera, whyNoPhoto } from './device/camera';
import { NoReader, PhotoSize } from './device/fit-photo';
import { notLoaded } from './screens/not-available';
import { rethrowCancelled } from './cancelled';

addIcons({ camera, image });

/** The default size: number plates across the street are readable, and uploads take only seconds. */
export const USUAL: PhotoSize = { width: 1600, height: 1600, quality: 60 };

/**
 * Returns a photo from the camera or the gallery as a data URL. If that fails, shows the reason and returns undefined.
 * Only production builds open the camera: others return a test photo.
 */
@Injectable({ providedIn: 'root' })
export class PhotoService {
  private readonly device = inject(DeviceCamera);
  private readonly messages = inject(Messages);
  private readonly sheets = inject(ActionSheetController);

  openCamera(size = USUAL, around?: Around): Promise<string | undefined> {
    return this.ask(() => this.device.take(size, this.afterTap(around)));
  }

  openGallery(size = USUAL, around?: Around): Promise<string | undefined> {
    return this.ask(() => this.device.choose(size, this.afterTap(around)));
  }

  async openImgOptns(lbl_nm: string, size = USUAL, around?: Around): Promise<string | undefined> {
    const sheet = await this.sheets.create({
      header: `Choose ${lbl_nm} image from`,
      buttons: [
        { text: 'Gallery', icon: 'image', role: 'gallery' },
        { text: 'Camera', icon: 'camera', role: 'camera' },
      ],
    });
    await sheet.present();
    const { role } = await sheet.onWillDismiss();
    if (role === 'gallery') return this.openGallery(size, around);
    return role === 'camera' ? this.openCamera(size, around) : undefined;
  }

  /** Returns the photo. If there is none, tells the user why. */
  async orTell(getPhoto: () => Promise<string | undefined>): Promise<string | undefined> {
    try {
      return await getPhoto();
    } catch (error) {
      rethrowCancelled(error);
      if (error instanceof NoReader) notLoaded(this.messages, 'The photo could not be read.');
      else this.messages.toast(whyNoPhoto(error), 4000, { dismiss: true, outcome: 'failure' });
      return undefined;
    }
  }

  private async ask(getPhoto: () => Promise<string>): Promise<string | undefined> {
    if (!environment.production) return (await import('./device/test-photo')).TEST_JPEG_IMAGE;
    return this.orTell(getPhoto);
  }

  /** Browsers only open the camera right after a tap, so the user may have to tap again. */
  private afterTap(around: Around = (open) => open()): Around {
    return (open) =>
      around(async () => {
        if (this.device.needsTap) await this.messages.tell('Ready', 'You can take the photo now.', 'Go on');
        return open();
      });
  }
}
