import { Injectable, inject } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { addIcons } from '@app/providers/icons';
import camera from '@icons/camera.svg';
import image from '@icons/image.svg';
import { environment } from '@environment';
import { Messages } from './messages';
import { DeviceCamera, whyNoPhoto } from './device/camera';
import { PhotoSize } from './device/fit-photo';

addIcons({ camera, image });

/** Shows a number plate across a street, and is sent in seconds over a weak network. */
export const USUAL: PhotoSize = { width: 1600, height: 1600, quality: 60 };

/**
 * One photo from the camera or the photo library, a JPEG as data URL. Undefined when there is none: the user
 * gave up or has been told why. Builds that aren't production hand out a test photo.
 */
@Injectable({ providedIn: 'root' })
export class PhotoService {
  private readonly device = inject(DeviceCamera);
  private readonly messages = inject(Messages);
  private readonly sheets = inject(ActionSheetController);

  openCamera(size = USUAL): Promise<string | undefined> {
    return this.ask(() => this.device.take(size));
  }

  openGallery(size = USUAL): Promise<string | undefined> {
    return this.ask(() => this.device.choose(size));
  }

  /** Lets the user choose between the two. */
  async openImgOptns(lbl_nm: string, size = USUAL): Promise<string | undefined> {
    const sheet = await this.sheets.create({
      header: `Choose ${lbl_nm} image from`,
      buttons: [
        { text: 'Gallery', icon: 'image', role: 'gallery' },
        { text: 'Camera', icon: 'camera', role: 'camera' },
      ],
    });
    await sheet.present();
    const { role } = await sheet.onWillDismiss();
    if (role === 'gallery') return this.openGallery(size);
    return role === 'camera' ? this.openCamera(size) : undefined;
  }

  private async ask(photo: () => Promise<string>): Promise<string | undefined> {
    if (!environment.production) return (await import('./device/test-photo')).TEST_JPEG_IMAGE;
    // Finding the position may have taken long.
    if (this.device.needsTap) await this.messages.tell('Ready', 'You can take the photo now.', 'Go on');
    try {
      return await photo();
    } catch (error) {
      this.messages.toast(whyNoPhoto(error), 4000, { dismiss: true, outcome: 'failure' });
      return undefined;
    }
  }
}
