import { Injectable } from '@angular/core';
import { Preferences } from '@capacitor/preferences';

/** The phone's own preferences. */
@Injectable({ providedIn: 'root' })
export class PreferencesStore {
  clear() {
    return Preferences.clear();
  }
}
