import { Injectable } from '@angular/core';
import { App, RestoredListenerEvent } from '@capacitor/app';
import { Camera, CameraResultType, CameraSource, MediaResult } from '@capacitor/camera';
import { Capacitor } from '@capacitor/core';
import { Cancelled } from '../cancelled';
import { PhotoSize, fitPhoto } from './fit-photo';
import { waitInForeground } from './foreground';

const NO_CAMERA_MESSAGE = 'No camera was found.';
const CAMERA_DENIED_MESSAGE = 'This app is not allowed to use the camera. Allow it in the settings.';

/** Messages for the user, by the camera plugin's error code or text. Empty if the user has cancelled. */
const ERROR_MESSAGES: Record<string, string> = {
  'OS-PLUG-CAMR-0003': CAMERA_DENIED_MESSAGE,
  'OS-PLUG-CAMR-0005': 'This app is not allowed to open your photos. Allow it in the settings.',
  'OS-PLUG-CAMR-0006': '',
  'OS-PLUG-CAMR-0007': NO_CAMERA_MESSAGE,
  'OS-PLUG-CAMR-0020': '',
  'User denied access to camera': CAMERA_DENIED_MESSAGE,
  "Device doesn't have a camera available": NO_CAMERA_MESSAGE,
  'Unable to resolve camera activity': NO_CAMERA_MESSAGE,
  'User cancelled photos app': '',
  'No file selected': '',
  'no-picture': "This file can't be read as a picture. Please choose another one.",
};

/** Another tap within this many milliseconds is ignored: a phone may need a second to open its camera. */
const DOUBLE_TAP_MS = 2000;
/** Some phones don't report a cancelled photo. So a later tap waits only this long for the earlier photo. */
const MAX_WAIT_FOR_EARLIER_PHOTO_MS = 3000;

/** Opens the camera with `open()`, or throws `Cancelled` if the photo is no longer wanted. */
export type CameraGuard = <T>(open: () => Promise<T>) => Promise<T>;

/** A request for a photo. There is only one at a time. */
interface PhotoRequest {
  openedAt: number;
  end: Promise<unknown>;
  giveUp: () => void;
}

/** Returns an empty string if the user has cancelled. */
export function describePhotoError(error: unknown): string {
  const { code, message = '' } = error as { code?: string; message?: string };
  return ERROR_MESSAGES[code ?? message] ?? 'The photo could not be taken. Please try again.';
}

/**
 * Takes a photo, or lets the user choose one. Returns it as JPEG data URL, and rejects if there is none. Screens should
 * use `PhotoService` instead.
 */
@Injectable({ providedIn: 'root' })
export class DeviceCamera {
  readonly isNative = Capacitor.isNativePlatform();
  private pendingRequest?: PhotoRequest;

  /** Whether the user has to tap again: browsers only open the camera right after a tap. */
  get needsTap(): boolean {
    return !this.isNative && !navigator.userActivation.isActive;
  }

  async takePhoto(size: PhotoSize, guard?: CameraGuard): Promise<string> {
    if (Capacitor.getPlatform() === 'android')
      return this.runExclusively(() => this.takeOnAndroid(size), guard);
    const photo = await this.runExclusively(() => {
      // Remove the plugin's old file input: while it reads the last photo, it would lose the next one.
      document.getElementById('_capacitor-camera-input-takephoto')?.remove();
      return Camera.takePhoto(cameraOptions(size));
    }, guard);
    return this.readPhoto(photo, size);
  }

  async selectFromGallery(size: PhotoSize, guard?: CameraGuard): Promise<string> {
    const { results } = await this.runExclusively(() => Camera.chooseFromGallery(cameraOptions(size)), guard);
    return this.readPhoto(results[0], size);
  }

  /** Never opens the camera twice at once: phones would only return the photo of the latest call. */
  private async runExclusively<T>(open: () => Promise<T>, guard: CameraGuard = (open) => open()): Promise<T> {
    const tappedAt = performance.now();
    while (this.pendingRequest) {
      const { pendingRequest } = this;
      if (tappedAt - pendingRequest.openedAt < DOUBLE_TAP_MS) throw new Cancelled();
      await Promise.race([pendingRequest.end, waitInForeground(MAX_WAIT_FOR_EARLIER_PHOTO_MS)]);
      pendingRequest.giveUp();
      await pendingRequest.end;
    }
    const pendingRequest: PhotoRequest = (this.pendingRequest = {
      openedAt: Infinity,
      end: Promise.resolve(),
      giveUp: () => undefined,
    });
    const photo = guard(
      () =>
        new Promise<T>((resolve, reject) => {
          pendingRequest.openedAt = performance.now();
          pendingRequest.giveUp = () => reject(new Cancelled());
          open().then(resolve, reject);
        }),
    );
    const end = () => (this.pendingRequest = undefined);
    pendingRequest.end = photo.then(end, end);
    return photo;
  }

  /** If Android closed the app while the camera was open, returns the photo or the error. */
  async recoverPhoto(): Promise<{ photo?: string; error?: unknown } | undefined> {
    let restored: RestoredListenerEvent | undefined;
    await App.addListener('appRestoredResult', (result) => {
      if (result.pluginId === 'Camera') restored = result;
    });
    // Wait for any reply from the phone: it reports the photo before that.
    await App.getInfo();
    return restored && { photo: restored.data?.dataUrl, error: restored.error };
  }

  /** Uses the older `getPhoto`: its photo isn't lost if Android closes the app. */
  private async takeOnAndroid(size: PhotoSize): Promise<string> {
    const resultType = CameraResultType.DataUrl;
    return (await Camera.getPhoto({ ...size, resultType, source: CameraSource.Camera })).dataUrl!;
  }

  /** If the file's format can't be read, returns the phone's small preview of the photo. */
  private async readPhoto(result: MediaResult | undefined, size: PhotoSize): Promise<string> {
    const { webPath, thumbnail } = result ?? {};
    for (const address of [webPath, thumbnail && `data:image/jpeg;base64,${thumbnail}`]) {
      const photo = address && (await fitPhoto(await fetchFile(address), size));
      if (photo) return photo;
    }
    throw Object.assign(new Error('No picture'), { code: 'no-picture' });
  }
}

async function fetchFile(address: string): Promise<Blob> {
  const file = await (await fetch(address)).blob();
  URL.revokeObjectURL(address);
  return file;
}

/** Lets the phone scale the photo down, which saves memory. */
function cameraOptions({ width, height }: PhotoSize) {
  return {
    quality: 100,
    targetWidth: width,
    targetHeight: height,
    presentationStyle: 'popover',
    webUseInput: true,
  } as const;
}
