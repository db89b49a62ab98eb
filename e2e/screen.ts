import type { AccountName } from './session.ts';

interface More {
  /** what is tapped to open it, one after the other, by its name or text: for modals and sheets */
  taps?: string[];
  /** what the screen before it hands over */
  record?: object;
}

/**
 * A screen, by address: who opens it ('-' is nobody), and a text that must be seen there, if possible one that
 * the server sends.
 */
export type Screen = [address: string, account: AccountName | '-', seen: string, more?: More];
