import { Injectable } from '@angular/core';
import { App } from '@capacitor/app';
import { Camera, MediaResult } from '@capacitor/camera';
import { Capacitor, CapacitorException } from '@capacitor/core';
import { PhotoSize, fitPhoto } from './fit-photo';

/** By the codes of the phones' plugin, and one of ours; an empty text when the user gave up. */
const REASONS: Record<string, string> = {
  'OS-PLUG-CAMR-0003': 'This app may not use the camera. Please allow it in the settings of your phone.',
  'OS-PLUG-CAMR-0005': 'This app may not open your photos. Please allow it in the settings of your phone.',
  'OS-PLUG-CAMR-0006': '',
  'OS-PLUG-CAMR-0007': 'No camera was found.',
  'OS-PLUG-CAMR-0020': '',
  'no-picture': 'This file can not be read as a picture. Please choose another one.',
};

/** What to tell the user when there is no photo; nothing when they gave up. */
export function whyNoPhoto(error: unknown): string {
  const { code } = error as { code?: string };
  // A browser has no codes: all it reports is that the user gave up.
  if (!code && error instanceof CapacitorException) return '';
  return REASONS[code ?? ''] ?? 'The photo could not be taken. Please try again.';
}

/** The camera and the photo library. Both give a JPEG as data URL, and fail when there is no photo. */
@Injectable({ providedIn: 'root' })
export class DeviceCamera {
  /** A browser opens the camera only shortly after a tap; a phone always does. */
  get needsTap(): boolean {
    return !Capacitor.isNativePlatform() && !navigator.userActivation.isActive;
  }

  async take(size: PhotoSize): Promise<string> {
    // A browser reads a photo for a while, and would lose the next one that is taken with the same input.
    document.getElementById('_capacitor-camera-input-takephoto')?.remove();
    return this.read(await Camera.takePhoto(optionsFor(size)), size);
  }

  async choose(size: PhotoSize): Promise<string> {
    return this.read((await Camera.chooseFromGallery(optionsFor(size))).results[0], size);
  }

  /** Android hands over what was taken or chosen while the app had ended. */
  onLate(act: (read: (size: PhotoSize) => Promise<string>) => void) {
    return App.addListener('appRestoredResult', ({ pluginId, success, data }) => {
      if (pluginId === 'Camera' && success) act((size) => this.read(data.results?.[0] ?? data, size));
    });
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
