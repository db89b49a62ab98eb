import { Injectable } from '@angular/core';
import { Camera, MediaResult } from '@capacitor/camera';
import { CapacitorException } from '@capacitor/core';

const OPTIONS = { quality: 60, presentationStyle: 'popover', webUseInput: true } as const;

/** By the codes of the phones' plugin; an empty text when the user gave up. */
const REASONS: Record<string, string> = {
  'OS-PLUG-CAMR-0003': 'This app may not use the camera. Please allow it in the settings of your phone.',
  'OS-PLUG-CAMR-0005': 'This app may not open your photos. Please allow it in the settings of your phone.',
  'OS-PLUG-CAMR-0006': '',
  'OS-PLUG-CAMR-0007': 'No camera was found.',
  'OS-PLUG-CAMR-0020': '',
};

/** What to tell the user when there is no photo; nothing when they gave up. */
export function whyNoPhoto(error: unknown): string {
  const { code } = error as { code?: string };
  // A browser has no codes: all it reports is that the user gave up.
  if (!code && error instanceof CapacitorException) return '';
  return REASONS[code ?? ''] ?? 'The photo could not be taken. Please try again.';
}

/** The camera and the photo library. Both fail when there is no photo. */
@Injectable({ providedIn: 'root' })
export class DeviceCamera {
  async take(): Promise<Blob> {
    return this.read(await Camera.takePhoto(OPTIONS));
  }

  async choose(): Promise<Blob> {
    return this.read((await Camera.chooseFromGallery(OPTIONS)).results[0]);
  }

  private async read({ webPath }: MediaResult): Promise<Blob> {
    const file = await (await fetch(webPath!)).blob();
    URL.revokeObjectURL(webPath!);
    return file;
  }
}
