import { Injectable } from '@angular/core';
import { Camera, MediaResult } from '@capacitor/camera';

const OPTIONS = { quality: 60, presentationStyle: 'popover', webUseInput: true } as const;

/** The camera and the photo library. Both fail when the user gives up. */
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
