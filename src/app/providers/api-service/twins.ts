import { Injectable, inject } from '@angular/core';
import { Messages } from '../messages';
import { namesAny } from '../same';

/** What a browser sends again may arrive so many ms later. */
const TWINS_MS = 5 * 60_000;

/**
 * A browser may have sent a new record a second time by itself, when the connection broke before the reply, or the first
 * try was only late.
 */
@Injectable({ providedIn: 'root' })
export class Twins {
  private readonly messages = inject(Messages);
  /** The photos of new records, and the list that shows them. */
  private added: readonly { asked: string; photos: readonly string[]; at: number }[] = [];

  note(asked: string, photos: readonly string[]) {
    this.added = [...this.added, { asked, photos, at: Date.now() }];
  }

  /** Tells the user of those that stand twice in what was loaded. */
  lookFor(asked: string, rows: unknown) {
    if (!Array.isArray(rows)) return;
    const isTwice = (it: (typeof this.added)[number]) =>
      it.asked === asked &&
      it.photos.some((photo) => rows.filter((row) => namesAny(row, [photo])).length > 1);
    const twins = this.added.filter(isTwice);
    this.added = this.added.filter((it) => !twins.includes(it) && Date.now() - it.at < TWINS_MS);
    if (!twins.length) return;
    const why = 'One of your new entries is in this list twice. Delete one of the two, or tell your office.';
    this.messages.tell('Saved twice', why);
  }
}
