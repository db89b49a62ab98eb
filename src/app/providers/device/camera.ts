import { Injectable } from '@angular/core';
import { App, RestoredListenerEvent } from '@capacitor/app';
import { Camera, CameraResultType, CameraSource, MediaResult } from '@capacitor/camera';
import { Capacitor } from '@capacitor/core';
import { PhotoSize, fitPhoto } from './fit-photo';

const NO_CAMERA = 'No camera was found.';
const CAMERA_DENIED = 'This app may not use the camera. Please allow it in the settings of your phone.';

/** By the codes of the phones' plugin, or its words where it has none; an empty text when the user gave up. */
const REASONS: Record<string, string> = {
  'OS-PLUG-CAMR-0003': CAMERA_DENIED,
  'OS-PLUG-CAMR-0005': 'This app may not open your photos. Please allow it in the settings of your phone.',
  'OS-PLUG-CAMR-0006': '',
  'OS-PLUG-CAMR-0007': NO_CAMERA,
  'OS-PLUG-CAMR-0020': '',
  'User denied access to camera': CAMERA_DENIED,
  "Device doesn't have a camera available": NO_CAMERA,
  'Unable to resolve camera activity': NO_CAMERA,
  'User cancelled photos app': '',
  'No file selected': '',
  'no-picture': 'This file can not be read as a picture. Please choose another one.',
};

/** What to tell the user when there is no photo; nothing when they gave up. */
export function whyNoPhoto(error: unknown): string {
  const { code, message = '' } = error as { code?: string; message?: string };
  return REASONS[code ?? message] ?? 'The photo could not be taken. Please try again.';
}

/** The camera and the photo library. Both give a JPEG as data URL, and fail when there is no photo. */
@Injectable({ providedIn: 'root' })
export class DeviceCamera {
  /** Whether a phone's own camera takes the photos. */
  readonly isNative = Capacitor.isNativePlatform();

  /** A browser opens the camera only shortly after a tap; a phone always does. */
  get needsTap(): boolean {
    return !this.isNative && !navigator.userActivation.isActive;
  }

  async take(size: PhotoSize): Promise<string> {
    if (Capacitor.getPlatform() === 'android') return this.takeOnAndroid(size);
    // A browser reads a photo for a while, and would lose the next one that is taken with the same input.
    document.getElementById('_capacitor-camera-input-takephoto')?.remove();
    return this.read(await Camera.takePhoto(optionsFor(size)), size);
  }

  async choose(size: PhotoSize): Promise<string> {
    return this.read((await Camera.chooseFromGallery(optionsFor(size))).results[0], size);
  }

  /** What came of the camera after Android had ended the app behind it; undefined when nothing is handed over. */
  async late(): Promise<{ photo?: string; error?: unknown } | undefined> {
    let late: RestoredListenerEvent | undefined;
    await App.addListener('appRestoredResult', (result) => {
      if (result.pluginId === 'Camera') late = result;
    });
    // What waits for a listener comes before any answer.
    await App.getInfo();
    return late && { photo: late.data?.dataUrl, error: late.error };
  }

  /**
   * The newer `takePhoto` forgets what it was called for once the system has ended the app. As a data URL the photo
   * doesn't stay on the phone.
   */
  private async takeOnAndroid(size: PhotoSize): Promise<string> {
    const resultType = CameraResultType.DataUrl;
    return (await Camera.getPhoto({ ...size, resultType, source: CameraSource.Camera })).dataUrl!;
  }

  /** A browser hands over nothing for a file that doesn't even claim to be a picture. */
  private async read(result: MediaResult | undefined, size: PhotoSize): Promise<string> {
    const photo = result && (await fitPhoto(await fileOf(result), size));
    if (!photo) throw Object.assign(new Error('No picture'), { code: 'no-picture' });
    return photo;
  }
}

async function fileOf({ webPath }: MediaResult): Promise<Blob> {
  const file = await (await fetch(webPath!)).blob();
  URL.revokeObjectURL(webPath!);
  return file;
}

/** A phone scales the photo itself, so that the web view never holds all of it. A browser doesn't. */
function optionsFor({ width, height }: PhotoSize) {
  return {
    quality: 100,
    targetWidth: width,
    targetHeight: height,
    presentationStyle: 'popover',
    webUseInput: true,
  } as const;
}
