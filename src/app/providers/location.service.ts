import { Injectable, inject } from '@angular/core';
import { Messages } from './api-service/messages';
import { DevicePosition } from './device/position';
import { Point, pointOf } from './point';

/** Where the device is now, asked once. */
@Injectable({ providedIn: 'root' })
export class LocationService {
  private readonly device = inject(DevicePosition);
  private readonly messages = inject(Messages);

  /** Undefined when there is no position; the user then knows why. */
  async getLocationCoordinates({
    off = 'GPS Alert! GPS Error',
    failed = 'Location Alert! Error Fetching Location',
  } = {}): Promise<Point | undefined> {
    const fix = await this.device.fix();
    const place = typeof fix === 'object' && pointOf({ lat: fix.latitude, lng: fix.longitude });
    if (place) return place;
    if (fix === 'denied') this.showSettingsAlert();
    else this.messages.toast(fix === 'off' ? off : failed, 3000, { dismiss: true });
    return undefined;
  }

  /** The way back from a refused permission; false when the user turned it down. */
  async showSettingsAlert(): Promise<boolean | undefined> {
    const opens = await this.messages.confirm(
      'Permission Required',
      'Location permission has been permanently denied. Please enable it manually from app settings.',
      'Open Settings',
    );
    if (opens) this.openSettings();
    return opens;
  }

  private openSettings() {
    switch (this.device.platform) {
      case 'android':
        return this.device.openSettings();
      case 'ios':
        return this.messages.tell(
          'iOS Settings',
          'To enable location permission, please open the iOS Settings app, find this app, and enable the location permission manually.',
          'OK',
        );
      case 'web':
        return this.messages.tell(
          'Browser Settings',
          'To enable location permission, please allow it for this page beside its address.',
          'OK',
        );
    }
  }
}
