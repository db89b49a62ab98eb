import { Injectable, inject } from '@angular/core';
import { Messages } from '../messages';
import { DevicePosition, Fix, NoFix } from '../device/position';

/** A screen's own messages: `off` if location is switched off, `failed` for all other reasons. */
interface PermissionTexts {
  off?: string;
  failed?: string;
}

/** After the user has declined to open the settings, don't ask again for this many milliseconds. */
const DECLINED_MS = 5 * 60_000;

/** Shown if the app can't open the settings itself. */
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

@Injectable({ providedIn: 'root' })
export class LocationService {
  private readonly device = inject(DevicePosition);
  private readonly messages = inject(Messages);
  private declinedAt = -Infinity;
  private question?: Promise<boolean | undefined>;

  /** Returns the user's location. If there is none, tells them why. */
  async getLocationCoordinates(texts: PermissionTexts = {}): Promise<Fix | undefined> {
    return this.orTell(await this.device.fix(), texts);
  }

  /** Returns `found` if it is a location. Otherwise tells the user why there is none. */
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

  /** Returns true if the user agrees to open the settings. */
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
