import { Injectable } from '@angular/core';
import { Network } from '@capacitor/network';

@Injectable({ providedIn: 'root' })
export class DeviceNetwork {
  async isConnected(): Promise<boolean> {
    try {
      return (await Network.getStatus()).connected;
    } catch {
      return false;
    }
  }

  onChange(act: (isConnected: boolean) => void) {
    return Network.addListener('networkStatusChange', ({ connected: isConnected }) => act(isConnected));
  }
}
