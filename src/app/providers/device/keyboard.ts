import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Keyboard } from '@capacitor/keyboard';

@Injectable({ providedIn: 'root' })
export class DeviceKeyboard {
  constructor() {
    if (!Capacitor.isPluginAvailable('Keyboard')) return;
    const mark = (open: boolean) => () => document.body.classList.toggle('keyboard-open', open);
    Keyboard.addListener('keyboardWillShow', mark(true));
    Keyboard.addListener('keyboardWillHide', mark(false));
  }
}
