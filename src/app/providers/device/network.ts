import { Injectable } from '@angular/core';
import { Network } from '@capacitor/network';

@Injectable({ providedIn: 'root' })
export class DeviceNetwork {
  /** Returns whether the device is online; false if that is unknown. */
  async connected(): Promise<boolean> {
    try {
      return (await Network.getStatus()).connected;
    } catch {
      return false;
    }
  }

  onChange(act: (connected: boolean) => void) {
    return Network.addListener('networkStatusChange', ({ connected }) => act(connected));
  }
}
