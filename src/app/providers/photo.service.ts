import { Injectable, inject } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { addIcons } from '@app/providers/icons';
import camera from '@icons/camera.svg';
import image from '@icons/image.svg';
import { environment } from '@environment';
import { Messages } from './messages';
import { CameraGuard, DeviceCamera, describePhotoError } from './device/camera';
import { PhotoReaderNotLoaded, PhotoSize } from './device/fit-photo';
import { reportNotLoaded } from './screens/not-available';
import { rethrowCancelled } from './cancelled';

addIcons({ camera, image });

/** The default size: number plates across the street are readable, and uploads take only seconds. */
export const DEFAULT_PHOTO_SIZE: PhotoSize = { width: 1600, height: 1600, quality: 60 };

/**
 * Returns a photo from the camera or the gallery as a data URL. If that fails, shows the reason and returns undefined.
 * Only production builds open the camera: others return a test photo.
 */
@Injectable({ providedIn: 'root' })
export class PhotoService {
  private readonly deviceCamera = inject(DeviceCamera);
  private readonly messages = inject(Messages);
  private readonly actionSheets = inject(ActionSheetController);

  openCamera(size = DEFAULT_PHOTO_SIZE, guard?: CameraGuard): Promise<string | undefined> {
    return this.requestPhoto(() => this.deviceCamera.takePhoto(size, this.createTapGuard(guard)));
  }

  openGallery(size = DEFAULT_PHOTO_SIZE, guard?: CameraGuard): Promise<string | undefined> {
    return this.requestPhoto(() => this.deviceCamera.selectFromGallery(size, this.createTapGuard(guard)));
  }

  async openImgOptns(
    lbl_nm: string,
    size = DEFAULT_PHOTO_SIZE,
    guard?: CameraGuard,
  ): Promise<string | undefined> {
    const sheet = await this.actionSheets.create({
      header: `Choose ${lbl_nm} image from`,
      buttons: [
        { text: 'Gallery', icon: 'image', role: 'gallery' },
        { text: 'Camera', icon: 'camera', role: 'camera' },
      ],
    });
    await sheet.present();
    const { role } = await sheet.onWillDismiss();
    if (role === 'gallery') return this.openGallery(size, guard);
    return role === 'camera' ? this.openCamera(size, guard) : undefined;
  }

  /** Returns the photo. If there is none, tells the user why. */
  async reportIfFailed(getPhoto: () => Promise<string | undefined>): Promise<string | undefined> {
    try {
      return await getPhoto();
    } catch (error) {
      rethrowCancelled(error);
      if (error instanceof PhotoReaderNotLoaded)
        reportNotLoaded(this.messages, 'The photo could not be read.');
      else
        this.messages.toast(describePhotoError(error), 4000, { hasDismissButton: true, outcome: 'failure' });
      return undefined;
    }
  }

  private async requestPhoto(getPhoto: () => Promise<string>): Promise<string | undefined> {
    if (!environment.production) return (await import('./device/test-photo')).TEST_JPEG_IMAGE;
    return this.reportIfFailed(getPhoto);
  }

  /** Browsers only open the camera right after a tap, so the user may have to tap again. */
  private createTapGuard(guard: CameraGuard = (open) => open()): CameraGuard {
    return (open) =>
      guard(async () => {
        if (this.deviceCamera.needsTap)
          await this.messages.showAlert('Ready', 'You can take the photo now.', 'Go on');
        return open();
      });
  }
}
