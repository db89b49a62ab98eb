import { Injectable, inject } from '@angular/core';
import { Messages } from './api-service/messages';
import { DevicePosition, Fix, NoFix } from './device/position';
import { pointOf } from './point';

/** Where the device is now, asked once. */
@Injectable({ providedIn: 'root' })
export class LocationService {
  private readonly device = inject(DevicePosition);
  private readonly messages = inject(Messages);
  private known?: Fix;
  private question?: Promise<boolean | undefined>;

  /**
   * For a screen that can't do without a position, as it opens: gives the last known one if none comes now.
   * The user then knows why.
   */
  async checkGPSPermission(): Promise<Fix | undefined> {
    await this.getLocationCoordinates({
      off: 'GPS Alert! Please turn on your location',
      failed: 'Error getting location',
    });
    return this.getCurrentCoordinates();
  }

  /** The last known position, without asking. Its time tells how old it is. */
  getCurrentCoordinates(): Fix | undefined {
    return this.known;
  }

  /** The position, or why there is none: for a caller that tells the user itself. */
  async find(): Promise<Fix | NoFix> {
    const fix = await this.device.fix();
    if (typeof fix !== 'object') return fix;
    return pointOf(fix) ? (this.known = fix) : 'missing';
  }

  /** Undefined when there is no position; the user then knows why. */
  async getLocationCoordinates({
    off = 'GPS Alert! GPS Error',
    failed = 'Location Alert! Error Fetching Location',
  } = {}): Promise<Fix | undefined> {
    const fix = await this.find();
    if (typeof fix === 'object') return fix;
    if (fix === 'denied') this.showSettingsAlert();
    else this.messages.toast(fix === 'off' ? off : failed, 3000, { dismiss: true });
    return undefined;
  }

  /** The way back from a refused permission; false when the user turned it down. Asked once at a time. */
  showSettingsAlert(): Promise<boolean | undefined> {
    this.question ??= this.offerSettings().finally(() => (this.question = undefined));
    return this.question;
  }

  private async offerSettings() {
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
