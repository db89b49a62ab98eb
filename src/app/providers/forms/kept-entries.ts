import { Injectable, inject } from '@angular/core';
import { Session } from '../api-service/session';
import { KeyValueStore } from '../device/key-value-store';
import { sameId } from '../same';

/** Prefix of the storage keys of all drafts. */
export const SHELF = 'entry/';
/** Prefix of the storage keys that mark unconfirmed payments. The user is warned before a logout deletes them. */
export const UNPAID = 'unpaid/';
/** Prefix of the storage keys for the names of secretariats, which are shown with the drafts that belong to them. */
export const SVM = 'svm/';

/** Key of the latest request (a `Sent`), which is stored with the draft until it is known whether it has arrived. */
export const SENT = ' sent';
/** Key of the summary that is stored with each draft (a `KeptForm`). The list of unsent forms shows it. */
export const ABOUT = ' about';

/** Milliseconds to wait for a slow phone to read a draft. Other reads give up sooner. */
export const SLOW_PHONE_MS = 30_000;

/** What the list of unsent forms needs to know about a draft. */
export interface KeptForm {
  heading: string;
  /** the user's input as the list shows it, such as "At the corner, by the well" */
  text: string;
  /** address of the form's screen */
  at: string;
  /** the record that the form's screen was opened with, such as a ticket */
  record?: unknown;
  /** why the form can't be sent any more, if that is known */
  whyNot?: string;
  /** whether the form was sent without a reply: it may have arrived */
  unsure?: boolean;
}

/** A row in the list of unsent forms. */
export interface ListedForm extends KeptForm {
  /** identifies the draft: its owner and the form's name, such as `12/502/close 7/` */
  name: string;
  /** name of the secretariat that the form belongs to, if any */
  svm?: string;
}

/** The owner in a draft's name: `12/502/` for user 12 in secretariat 502, `12//` if it belongs to no secretariat. */
export const ownedBy = (usr_id: unknown, svm_id: unknown) => `${usr_id}/${svm_id || ''}/`;

/** Returns the secretariat's id from a draft's name, such as 502 from `12/502/close 7/`. It may be empty. */
export const homeOf = (name: string) => name.split('/')[1];

/** Whether a storage key is that of a draft's row in the list of unsent forms. Each draft has one such key. */
export const isForm = (key: string) => key.endsWith(`/${ABOUT}`);

/** All drafts of the current user on this phone. Drafts of other users stay on the phone, but only they see them. */
@Injectable({ providedIn: 'root' })
export class KeptEntries {
  private readonly session = inject(Session);
  private readonly store = inject(KeyValueStore);

  /** Returns the names of all stored parts, such as `12/502/close 7/remarks`: user, secretariat, form and part. */
  async names(ms?: number): Promise<string[]> {
    const own = `${SHELF}${this.session.user()?.usr_id}/`;
    const keys = await this.store.keys(ms);
    return keys.filter((key) => key.startsWith(own)).map((key) => key.slice(SHELF.length));
  }

  /** Returns the list of unsent forms, which the user sees before a logout deletes them. */
  async forms(): Promise<ListedForm[]> {
    const keys = await this.names(SLOW_PHONE_MS);
    const forms = await Promise.all(
      keys.filter(isForm).map(async (key) => {
        const form = await this.store.get<KeptForm>(`${SHELF}${key}`);
        const name = key.slice(0, -ABOUT.length);
        // The phone stores each request until its reply comes. So if there still is one, the form may have arrived.
        const unsure = form?.unsure || keys.includes(`${name}${SENT}`);
        return form && { ...form, unsure, name, svm: await this.svmNamed(homeOf(key)) };
      }),
    );
    return forms.filter((it) => !!it);
  }

  /** Returns a secretariat's name, also if the current position doesn't include it. */
  async svmNamed(svm_id: string): Promise<string | undefined> {
    if (!svm_id) return undefined;
    const own = this.session.svmData()?.find((it) => sameId(it.svm_id, svm_id));
    return own?.svm_nm ?? this.store.get<string>(`${SVM}${svm_id}`);
  }

  /**
   * Stores a secretariat's name for the list of unsent forms: after a change of position, the session might not know it
   * any more. Call it when the user may begin a form there.
   */
  nameSvm(svm: { svm_id?: number | string; svm_nm?: string } | null | undefined) {
    if (svm?.svm_id) this.store.set(`${SVM}${svm.svm_id}`, svm.svm_nm);
  }

  /** Deletes parts of drafts. `isOver` selects them by their names, such as `12/502/close 7/remarks`. */
  async forget(isOver: (name: string) => boolean) {
    const outdated = (await this.names()).filter(isOver);
    await this.store.remove(...outdated.map((name) => `${SHELF}${name}`));
  }
}
