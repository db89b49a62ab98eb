import { Injectable, inject } from '@angular/core';
import { Session } from '../api-service/session';
import { KeyValueStore } from '../device/key-value-store';
import { sameId } from '../same';

/** Prefix of the storage keys of all drafts. */
export const DRAFT_PREFIX = 'entry/';
/** Prefix of the storage keys of payments that are not confirmed yet. */
export const UNPAID = 'unpaid/';
/** The phone stores the name of secretariat 502 under `svm/502`. */
export const SVM = 'svm/';

/** The part of a draft that contains its last request, a `SentRequest`. */
export const SENT = ' sent';
/** The part of a draft that contains its summary, a `DraftSummary`. */
export const SUMMARY = ' about';

/** Milliseconds to wait for a slow phone to read a draft. */
export const SLOW_PHONE_MS = 30_000;

/** A draft's summary for the list of unsent forms. */
export interface DraftSummary {
  heading: string;
  /** the user's input, such as "At the corner, by the well" */
  text: string;
  /** address of the form's screen */
  at: string;
  /** the record that the screen was opened with, such as a ticket */
  record?: unknown;
  /** why the form can't be sent any more */
  whyNot?: string;
  /** whether the form may be saved already: it was sent, but no reply came */
  unsure?: boolean;
}

export interface ListedDraft extends DraftSummary {
  /** user, secretariat and form, such as `12/502/close 7/` */
  name: string;
  /** name of the form's secretariat */
  svm?: string;
}

/** The start of a draft's name, such as `12/502/` for user 12 in secretariat 502. */
export const ownedBy = (usr_id: unknown, svm_id: unknown) => `${usr_id}/${svm_id || ''}/`;

/** Returns the secretariat's id from a draft's name: 502 from `12/502/close 7/`. */
export const svmIdOf = (name: string) => name.split('/')[1];

/** Whether this is the storage key of a draft's summary. Each draft has exactly one. */
export const isSummary = (key: string) => key.endsWith(`/${SUMMARY}`);

/** All drafts of the current user on this phone. */
@Injectable({ providedIn: 'root' })
export class Drafts {
  private readonly session = inject(Session);
  private readonly store = inject(KeyValueStore);

  /** Returns the names of all parts of the user's drafts, such as `12/502/close 7/remarks`. */
  async names(ms?: number): Promise<string[]> {
    const own = `${DRAFT_PREFIX}${this.session.user()?.usr_id}/`;
    const keys = await this.store.keys(ms);
    return keys.filter((key) => key.startsWith(own)).map((key) => key.slice(DRAFT_PREFIX.length));
  }

  async list(): Promise<ListedDraft[]> {
    const keys = await this.names(SLOW_PHONE_MS);
    const drafts = await Promise.all(
      keys.filter(isSummary).map(async (key) => {
        const summary = await this.store.get<DraftSummary>(`${DRAFT_PREFIX}${key}`);
        const name = key.slice(0, -SUMMARY.length);
        const unsure = summary?.unsure || keys.includes(`${name}${SENT}`);
        return summary && { ...summary, unsure, name, svm: await this.svmNamed(svmIdOf(key)) };
      }),
    );
    return drafts.filter((it) => !!it);
  }

  private async svmNamed(svm_id: string): Promise<string | undefined> {
    if (!svm_id) return undefined;
    const own = this.session.svmData()?.find((it) => sameId(it.svm_id, svm_id));
    return own?.svm_nm ?? this.store.get<string>(`${SVM}${svm_id}`);
  }

  /** Stores a secretariat's name, because the session may lack it after a change of position. */
  nameSvm(svm: { svm_id?: number | string; svm_nm?: string } | null | undefined) {
    if (svm?.svm_id) this.store.set(`${SVM}${svm.svm_id}`, svm.svm_nm);
  }

  /** Deletes the parts of drafts for which `isOver` returns true. A name looks like `12/502/close 7/remarks`. */
  async delete(isOver: (name: string) => boolean) {
    const outdated = (await this.names()).filter(isOver);
    await this.store.remove(...outdated.map((name) => `${DRAFT_PREFIX}${name}`));
  }
}
