import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Keyboard } from '@capacitor/keyboard';

/** The phone's on-screen keys. While they show, the page says so to its styles: little room is left. */
@Injectable({ providedIn: 'root' })
export class DeviceKeyboard {
  constructor() {
    if (!Capacitor.isPluginAvailable('Keyboard')) return;
    const mark = (open: boolean) => () => document.body.classList.toggle('keyboard-open', open);
    Keyboard.addListener('keyboardWillShow', mark(true));
    Keyboard.addListener('keyboardWillHide', mark(false));
  }
}
