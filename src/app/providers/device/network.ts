import { Injectable } from '@angular/core';
import { Network } from '@capacitor/network';

@Injectable({ providedIn: 'root' })
export class DeviceNetwork {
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
