import { Injectable, inject } from '@angular/core';
import { Values, changesIn, merged } from './changes';
import { Cover } from '../cover';
import { Messages } from '../messages';
import { valuesIn } from './form-parts';
import type { Form } from './outbox';
import { unsentText } from './sent';
import { namesAny, sameValue } from '../same';

/** A form over a record that others change, too. */
interface Change {
  /** the record as the form has it, or as much of it as is meant to change */
  entered: Values;
  /** the text for what a colleague has made of the values that both have changed */
  said: (keys: readonly string[], theirs: Values) => string;
  from: Form;
  /**
   * Leaves the form, which is closed, once the user has kept all that a colleague has made of it. Without this there is
   * more to send than these values.
   */
  leave?: (theirs: Values) => unknown;
  /** Cuts a record into the values that are changed each for itself, if they aren't its own. */
  cut?: (record: Values) => Values;
}

const CHANGED = 'A colleague has changed this, too';
const ANSWERS = ['Save mine', 'Keep theirs'] as const;
const unread = (from?: Form) =>
  `${unsentText(from?.outbox.doubt())} What a colleague may have changed could not be read. Try again.`;

/** Lets a user's changes go over a record that colleagues may have changed meanwhile. */
@Injectable({ providedIn: 'root' })
export class Colleagues {
  private readonly cover = inject(Cover);
  private readonly messages = inject(Messages);

  /**
   * Whether a change may go out that replaces something whole. `read` tells in words what a colleague has made of it
   * since the user saw it: an empty text for nothing, undefined when nobody can tell.
   */
  async mayReplace(read: () => Promise<string | undefined>, from?: Form): Promise<boolean> {
    // What has changed may be what the user has sent without a reply.
    if (from?.outbox.doubt()) return true;
    const theirs = await this.cover.before(read, from);
    if (theirs === undefined) this.messages.toast(unread(from), 4000, { outcome: 'failure' });
    return theirs === '' || (!!theirs && !!(await this.messages.confirm(CHANGED, theirs, ...ANSWERS)));
  }

  /**
   * A record as the server has it by now, for a change that goes over it. Undefined when it can't be read: then nothing
   * is sent, and the user knows why.
   */
  async now<T>(read: () => Promise<T | null | undefined>, from?: Form): Promise<T | undefined> {
    const now = await this.cover.before(read, from);
    if (now) return now;
    const why = now === null ? 'This was deleted meanwhile.' : unread(from);
    this.messages.toast(why, 4000, { outcome: 'failure' });
    return undefined;
  }

  /** What the user has changed, over the record as `read` gives it by now. Undefined when nothing is to be sent. */
  async overNow(change: Change & { read: () => Promise<Values | null | undefined> }) {
    const now = await this.now(change.read, change.from);
    return now && this.agreed(change, now);
  }

  /**
   * What the user has changed, over the record as it is now. Where a colleague has changed the same values, they read
   * what those are and decide; undefined when they don't, or when nothing of their own is left.
   */
  async agreed({ entered, said, from, leave, cut = (it) => it }: Change, nowWhole: Values) {
    const { typed = {}, photos = [] } = from.outbox.doubt() ?? {};
    const [before, mine, sent, now] = [from.seen.record(), entered, valuesIn(typed), nowWhole].map(cut);
    // Who types what stands there already means it.
    const meant = Object.entries(mine).filter(([key]) => from.seen.isChanged(key));
    const changes = { ...changesIn(mine, before, sent), ...Object.fromEntries(meant) };
    const { mine: record, clashes: changed } = merged(before, changes, now);
    const isOwnPhoto = (value: unknown) =>
      namesAny(value, photos) && [value].flat().every((it) => namesAny(it, photos));
    const isOwn = (key: string) => (key in sent && sameValue(now[key], sent[key])) || isOwnPhoto(now[key]);
    const clashes = changed.filter((key) => !isOwn(key));
    if (!clashes.length) return record;
    const isMine = await this.messages.confirm(CHANGED, said(clashes, now), ...ANSWERS);
    if (isMine === undefined) return undefined;
    if (isMine) {
      from.seen.take(nowWhole);
      return record;
    }
    const kept = { ...record, ...Object.fromEntries(clashes.map((key) => [key, now[key]])) };
    if (!leave || !Object.keys(changes).every((key) => sameValue(kept[key], now[key]))) return kept;
    from.close();
    await leave(now);
    return undefined;
  }
}
