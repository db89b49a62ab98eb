import { Injectable, inject } from '@angular/core';
import { Messages } from '../messages';
import { namesAny } from '../same';

/** Milliseconds after a save in which a duplicate might still arrive. */
const TWINS_MS = 5 * 60_000;

/**
 * Warns the user if a new record was stored twice: when the connection breaks, browsers may resend a request without
 * telling the app. `note()` remembers new records with a photo, and `lookFor()` looks for duplicates in their list. See
 * docs/sending.md.
 */
@Injectable({ providedIn: 'root' })
export class Twins {
  private readonly messages = inject(Messages);
  private added: readonly {
    asked: string;
    photos: readonly string[];
    idOf: (row: object) => unknown;
    at: number;
  }[] = [];

  note(asked: string, photos: readonly string[], idOf: (row: object) => unknown) {
    this.added = [...this.added, { asked, photos, idOf, at: Date.now() }];
  }

  lookFor(asked: string, rows: unknown) {
    if (!Array.isArray(rows)) return;
    // Compare ids, because a list may have several rows for one record: nobody must delete one of these.
    const isTwice = (it: (typeof this.added)[number]) =>
      it.asked === asked &&
      it.photos.some((photo) => new Set(rows.filter((row) => namesAny(row, [photo])).map(it.idOf)).size > 1);
    const twins = this.added.filter(isTwice);
    this.added = this.added.filter((it) => !twins.includes(it) && Date.now() - it.at < TWINS_MS);
    if (!twins.length) return;
    const why = 'One of your new entries is in this list twice. Delete one of the two, or tell your office.';
    this.messages.tell('Saved twice', why);
  }
}
