import { Injectable, inject } from '@angular/core';
import { Messages } from '../messages';
import { DevicePosition, Fix, NoFix } from '../device/position';

/** What a screen says of its own, without a button, when location is switched off, and when there is no position. */
interface PermissionTexts {
  off?: string;
  failed?: string;
}

/** Whoever has just turned the settings down isn't led there again by each photo. */
const DECLINED_MS = 5 * 60_000;

/** How the user allows the app to know the position where it can't open the settings itself. */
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

/** Finds the user's position once; when it can't be found, the user learns why. */
@Injectable({ providedIn: 'root' })
export class LocationService {
  private readonly device = inject(DevicePosition);
  private readonly messages = inject(Messages);
  /** When the user last turned the way to the settings down. */
  private declinedAt = -Infinity;
  private question?: Promise<boolean | undefined>;

  /** Undefined when there is no position; the user then knows why. */
  async getLocationCoordinates(texts: PermissionTexts = {}): Promise<Fix | undefined> {
    return this.orTell(await this.device.fix(), texts);
  }

  /** What was found; or undefined, and the user knows why. */
  orTell(found: Fix | NoFix, { off, failed }: PermissionTexts = {}): Fix | undefined {
    if (typeof found === 'object') return found;
    if (found === 'denied' && Date.now() - this.declinedAt > DECLINED_MS) {
      this.showSettingsAlert();
      return undefined;
    }
    const isOff = found === 'off';
    const own = isOff ? off : failed;
    const usual = isOff ? 'GPS Alert! GPS Error' : 'Location Alert! Error Fetching Location';
    this.messages.toast(own ?? usual, 3000, { dismiss: own === undefined, outcome: 'failure' });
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
    else this.declinedAt = Date.now();
    return opens;
  }

  private openSettings() {
    const { platform } = this.device;
    if (platform === 'android') return this.device.openSettings();
    const [heading, how] = SETTINGS[platform];
    return this.messages.tell(heading, how, 'OK');
  }
}
