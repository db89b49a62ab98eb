import { Injectable, inject } from '@angular/core';
import { Session } from '../api-service/session';
import { KeyValueStore } from '../device/key-value-store';
import { sameId } from '../same';

/** Where the phone keeps what was begun and isn't sent. */
export const SHELF = 'entry/';
/** Where it notes which payments aren't confirmed: no other phone may find them. */
export const UNPAID = 'unpaid/';
/** Where it keeps the names of the secretariats that forms belong to: another position doesn't know them. */
export const SVM = 'svm/';

/** What the phone keeps beside a form's parts: what was sent of it, and what it is. */
export const SENT = ' sent';
export const ABOUT = ' about';

/** So long a slow phone may take to tell what it has kept, in ms. */
export const SLOW_PHONE_MS = 30_000;

/** A form that is kept, for whoever looks for it. */
export interface KeptForm {
  heading: string;
  /** what was entered */
  text: string;
  /** the screen that it belongs to, and what that was opened with */
  at: string;
  record?: unknown;
  /** why it can't be sent any more, if that is known */
  whyNot?: string;
  /** whether it was sent, and may have arrived */
  unsure?: boolean;
}

/** The same in a list of all. */
export interface ListedForm extends KeptForm {
  name: string;
  /** the name of the secretariat that it belongs to, if it belongs to one */
  svm?: string;
}

/** Whose an entry is: a user's, and a secretariat's unless it belongs to none. */
export const ownedBy = (usr_id: unknown, svm_id: unknown) => `${usr_id}/${svm_id || ''}/`;

/** The secretariat that a form belongs to, by its name; empty if it belongs to none. */
export const homeOf = (name: string) => name.split('/')[1];

/** Whether it tells what a form is. */
export const isForm = (key: string) => key.endsWith(`/${ABOUT}`);

/** What the user has begun on this phone and not sent. What others have begun waits for them, and nobody else finds it. */
@Injectable({ providedIn: 'root' })
export class KeptEntries {
  private readonly session = inject(Session);
  private readonly store = inject(KeyValueStore);

  /** Whose it is, the form's name, and the part of it. */
  async names(ms?: number): Promise<string[]> {
    const own = `${SHELF}${this.session.user()?.usr_id}/`;
    const keys = await this.store.keys(ms);
    return keys.filter((key) => key.startsWith(own)).map((key) => key.slice(SHELF.length));
  }

  /** The forms, for a logout. */
  async forms(): Promise<ListedForm[]> {
    const keys = await this.names(SLOW_PHONE_MS);
    const forms = await Promise.all(
      keys.filter(isForm).map(async (key) => {
        const form = await this.store.get<KeptForm>(`${SHELF}${key}`);
        const name = key.slice(0, -ABOUT.length);
        // The app may have been closed while it was on its way.
        const unsure = form?.unsure || keys.includes(`${name}${SENT}`);
        return form && { ...form, unsure, name, svm: await this.svmNamed(homeOf(key)) };
      }),
    );
    return forms.filter((it) => !!it);
  }

  /** The name of a secretariat that a form belongs to. */
  async svmNamed(svm_id: string): Promise<string | undefined> {
    if (!svm_id) return undefined;
    const own = this.session.svmData()?.find((it) => sameId(it.svm_id, svm_id));
    return own?.svm_nm ?? this.store.get<string>(`${SVM}${svm_id}`);
  }

  /** Notes it, for a form that may be begun there. */
  nameSvm(svm: { svm_id?: number | string; svm_nm?: string } | null | undefined) {
    if (svm?.svm_id) this.store.set(`${SVM}${svm.svm_id}`, svm.svm_nm);
  }

  /** Removes what the user won't go on with. */
  async forget(isOver: (name: string) => boolean) {
    const gone = (await this.names()).filter(isOver);
    await this.store.remove(...gone.map((name) => `${SHELF}${name}`));
  }
}
