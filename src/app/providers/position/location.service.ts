import { Injectable, inject } from '@angular/core';
import { Messages } from '../messages';
import { DevicePosition, Fix, NoFixReason } from '../device/position';

/** A screen's own messages: `offText` if location is switched off, `failedText` for all other reasons. */
interface FailureTexts {
  offText?: string;
  failedText?: string;
}

/** After the user has declined to open the settings, don't ask again for this many milliseconds. */
const ASK_AGAIN_AFTER_MS = 5 * 60_000;

/** Shown if the app can't open the settings itself. */
const SETTINGS_INSTRUCTIONS = {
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
  private readonly devicePosition = inject(DevicePosition);
  private readonly messages = inject(Messages);
  private declinedAt = -Infinity;
  private pendingSettingsQuestion?: Promise<boolean | undefined>;

  /** Returns the user's location. If there is none, tells them why. */
  async getLocationCoordinates(texts: FailureTexts = {}): Promise<Fix | undefined> {
    return this.reportIfMissing(await this.devicePosition.getLocation(), texts);
  }

  /** Returns `found` if it is a location. Otherwise tells the user why there is none. */
  reportIfMissing(found: Fix | NoFixReason, { offText, failedText }: FailureTexts = {}): Fix | undefined {
    if (typeof found === 'object') return found;
    if (found === 'denied' && Date.now() - this.declinedAt > ASK_AGAIN_AFTER_MS) {
      this.showSettingsAlert();
      return undefined;
    }
    const isOff = found === 'off';
    const own = isOff ? offText : failedText;
    const standard = isOff ? 'GPS Alert! GPS Error' : 'Location Alert! Error Fetching Location';
    this.messages.toast(own ?? standard, 3000, { hasDismissButton: own === undefined, outcome: 'failure' });
    return undefined;
  }

  /** Returns true if the user agrees to open the settings. */
  showSettingsAlert(): Promise<boolean | undefined> {
    this.pendingSettingsQuestion ??= this.offerSettings().finally(
      () => (this.pendingSettingsQuestion = undefined),
    );
    return this.pendingSettingsQuestion;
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
    const { platform } = this.devicePosition;
    if (platform === 'android') return this.devicePosition.openSettings();
    const [heading, instructions] = SETTINGS_INSTRUCTIONS[platform];
    return this.messages.showAlert(heading, instructions, 'OK');
  }
}
