import { Injectable } from '@angular/core';
import { App, RestoredListenerEvent } from '@capacitor/app';
import { Camera, CameraResultType, CameraSource, MediaResult } from '@capacitor/camera';
import { Capacitor } from '@capacitor/core';
import { Stopped } from '../stopped';
import { PhotoSize, fitPhoto } from './fit-photo';
import { inFrontFor } from './in-front';

const NO_CAMERA = 'No camera was found.';
const CAMERA_DENIED = 'This app is not allowed to use the camera. Allow it in the settings.';

/** By the codes of the phones' plugin, or its words where it has none; an empty text when the user gave up. */
const REASONS: Record<string, string> = {
  'OS-PLUG-CAMR-0003': CAMERA_DENIED,
  'OS-PLUG-CAMR-0005': 'This app is not allowed to open your photos. Allow it in the settings.',
  'OS-PLUG-CAMR-0006': '',
  'OS-PLUG-CAMR-0007': NO_CAMERA,
  'OS-PLUG-CAMR-0020': '',
  'User denied access to camera': CAMERA_DENIED,
  "Device doesn't have a camera available": NO_CAMERA,
  'Unable to resolve camera activity': NO_CAMERA,
  'User cancelled photos app': '',
  'No file selected': '',
  'no-picture': "This file can't be read as a picture. Please choose another one.",
};

/** A phone needs up to a second to open its camera: until then a tap is the second one of two. */
const HURRIED_MS = 2000;
/** A phone that had a photo would have handed it over in this time. */
const SILENT_MS = 3000;

/** What goes on around the camera or the gallery, as long as that is open. */
export type Around = <T>(open: () => Promise<T>) => Promise<T>;

/** The camera or the gallery, while it is open. */
interface Call {
  /** when it opened; infinite before that */
  opened: number;
  over: Promise<unknown>;
  giveUp: () => void;
}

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
  private call?: Call;

  /** A browser opens the camera only shortly after a tap; a phone always does. */
  get needsTap(): boolean {
    return !this.isNative && !navigator.userActivation.isActive;
  }

  async take(size: PhotoSize, around?: Around): Promise<string> {
    if (Capacitor.getPlatform() === 'android') return this.alone(() => this.takeOnAndroid(size), around);
    const photo = await this.alone(() => {
      // A browser reads a photo for a while, and would lose the next one that is taken with the same input.
      document.getElementById('_capacitor-camera-input-takephoto')?.remove();
      return Camera.takePhoto(optionsFor(size));
    }, around);
    return this.read(photo, size);
  }

  async choose(size: PhotoSize, around?: Around): Promise<string> {
    const { results } = await this.alone(() => Camera.chooseFromGallery(optionsFor(size)), around);
    return this.read(results[0], size);
  }

  /**
   * Opens one at a time: a phone answers only the last call, and may not tell that the user gave up. The second of two
   * quick taps opens nothing. A later one waits for the photo that may be on its way.
   */
  private async alone<T>(open: () => Promise<T>, around: Around = (open) => open()): Promise<T> {
    const tapped = performance.now();
    while (this.call) {
      const { call } = this;
      if (tapped - call.opened < HURRIED_MS) throw new Stopped();
      await Promise.race([call.over, inFrontFor(SILENT_MS)]);
      call.giveUp();
      await call.over;
    }
    const call: Call = (this.call = { opened: Infinity, over: Promise.resolve(), giveUp: () => undefined });
    const photo = around(
      () =>
        new Promise<T>((resolve, reject) => {
          call.opened = performance.now();
          call.giveUp = () => reject(new Stopped());
          open().then(resolve, reject);
        }),
    );
    const end = () => (this.call = undefined);
    call.over = photo.then(end, end);
    return photo;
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

  /**
   * A browser hands over nothing for a file that doesn't even claim to be a picture. Beside one that the web view can't
   * read, Android has a JPEG.
   */
  private async read(result: MediaResult | undefined, size: PhotoSize): Promise<string> {
    const { webPath, thumbnail } = result ?? {};
    for (const address of [webPath, thumbnail && `data:image/jpeg;base64,${thumbnail}`]) {
      const photo = address && (await fitPhoto(await fileAt(address), size));
      if (photo) return photo;
    }
    throw Object.assign(new Error('No picture'), { code: 'no-picture' });
  }
}

async function fileAt(address: string): Promise<Blob> {
  const file = await (await fetch(address)).blob();
  URL.revokeObjectURL(address);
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
