import { Injectable, inject } from '@angular/core';
import { Messages } from '../messages';
import { DevicePosition, Fix, NoFix } from '../device/position';

/**
 * Messages that a screen shows instead of the usual ones: `off` if location is switched off, `failed` if there is no
 * location for another reason.
 */
interface PermissionTexts {
  off?: string;
  failed?: string;
}

/**
 * If the user declines to open the settings, `orTell()` doesn't ask them again for this many milliseconds. Otherwise
 * each photo would ask them.
 */
const DECLINED_MS = 5 * 60_000;

/** Explains how to allow the location, on platforms where the app can't open the settings. */
const SETTINGS = {
  ios: [
    'iOS Settings',
    'To enable location permission, please open the iOS Settings app, find this app, and enable the location permission manually.',
  ],
  web: [
    'Browser Settings',
    'To enable location permission, please allow it for this page beside its address.',
  ],
} as const;

/** Requests the user's location once. If there is none, tells the user why. */
@Injectable({ providedIn: 'root' })
export class LocationService {
  private readonly device = inject(DevicePosition);
  private readonly messages = inject(Messages);
  /** When the user last declined to open the settings. */
  private declinedAt = -Infinity;
  private question?: Promise<boolean | undefined>;

  /** Returns the user's location. If there is none, tells the user why and returns undefined. */
  async getLocationCoordinates(texts: PermissionTexts = {}): Promise<Fix | undefined> {
    return this.orTell(await this.device.fix(), texts);
  }

  /** Returns `found` if it is a location. Otherwise tells the user why there is none, and returns undefined. */
  orTell(found: Fix | NoFix, { off, failed }: PermissionTexts = {}): Fix | undefined {
    if (typeof found === 'object') return found;
    if (found === 'denied' && Date.now() - this.declinedAt > DECLINED_MS) {
      this.showSettingsAlert();
      return undefined;
    }
    const isOff = found === 'off';
    const own = isOff ? off : failed;
    const standard = isOff ? 'GPS Alert! GPS Error' : 'Location Alert! Error Fetching Location';
    this.messages.toast(own ?? standard, 3000, { dismiss: own === undefined, outcome: 'failure' });
    return undefined;
  }

  /**
   * After the permission was refused, offers to open the settings. Resolves to true if the user agrees. If the alert is
   * already open, no second one appears, and all callers get the same answer.
   */
  showSettingsAlert(): Promise<boolean | undefined> {
    this.question ??= this.offerSettings().finally(() => (this.question = undefined));
    return this.question;
  }

  private async offerSettings() {
    const opensSettings = await this.messages.confirm(
      'Permission Required',
      'Location permission has been permanently denied. Please enable it manually from app settings.',
      'Open Settings',
    );
    if (opensSettings) this.openSettings();
    else this.declinedAt = Date.now();
    return opensSettings;
  }

  private openSettings() {
    const { platform } = this.device;
    if (platform === 'android') return this.device.openSettings();
    const [heading, instructions] = SETTINGS[platform];
    return this.messages.tell(heading, instructions, 'OK');
  }
}
