import { Injectable, inject } from '@angular/core';
import { Session } from '../api-service/session';
import { KeyValueStore } from '../device/key-value-store';
import { sameId } from '../compare';

/** Prefix of the storage keys of all drafts. */
export const DRAFT_PREFIX = 'entry/';
/** Prefix of the storage keys of payments that are not confirmed yet. */
export const UNPAID_PREFIX = 'unpaid/';
/** The phone stores the name of secretariat 502 under `svm/502`. */
export const SVM_NAME_PREFIX = 'svm/';

/** The part of a draft that contains its last request, a `SentRequest`. */
export const SENT_PART = ' sent';
/** The part of a draft that contains its summary, a `DraftSummary`. */
export const SUMMARY_PART = ' about';

/** Milliseconds to wait for a slow phone to read a draft. */
export const DRAFT_READ_TIMEOUT_MS = 30_000;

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
  svmName?: string;
}

/** The start of a draft's name, such as `12/502/` for user 12 in secretariat 502. */
export const draftOwnerPrefix = (usr_id: unknown, svm_id: unknown) => `${usr_id}/${svm_id || ''}/`;

/** Returns the secretariat's id from a draft's name: 502 from `12/502/close 7/`. */
export const svmIdOf = (name: string) => name.split('/')[1];

/** Whether this is the storage key of a draft's summary. Each draft has exactly one. */
export const isSummaryKey = (key: string) => key.endsWith(`/${SUMMARY_PART}`);

/** All drafts of the current user on this phone. */
@Injectable({ providedIn: 'root' })
export class Drafts {
  private readonly session = inject(Session);
  private readonly store = inject(KeyValueStore);

  /** Returns the names of all parts of the user's drafts, such as `12/502/close 7/remarks`. */
  async readPartNames(ms?: number): Promise<string[]> {
    const userPrefix = `${DRAFT_PREFIX}${this.session.user()?.usr_id}/`;
    const keys = await this.store.keys(ms);
    return keys.filter((key) => key.startsWith(userPrefix)).map((key) => key.slice(DRAFT_PREFIX.length));
  }

  async list(): Promise<ListedDraft[]> {
    const keys = await this.readPartNames(DRAFT_READ_TIMEOUT_MS);
    const drafts = await Promise.all(
      keys.filter(isSummaryKey).map(async (key) => {
        const summary = await this.store.get<DraftSummary>(`${DRAFT_PREFIX}${key}`);
        const name = key.slice(0, -SUMMARY_PART.length);
        const unsure = summary?.unsure || keys.includes(`${name}${SENT_PART}`);
        return summary && { ...summary, unsure, name, svmName: await this.svmNameOf(svmIdOf(key)) };
      }),
    );
    return drafts.filter((it) => !!it);
  }

  private async svmNameOf(svm_id: string): Promise<string | undefined> {
    if (!svm_id) return undefined;
    const svm = this.session.svmData()?.find((it) => sameId(it.svm_id, svm_id));
    return svm?.svm_nm ?? this.store.get<string>(`${SVM_NAME_PREFIX}${svm_id}`);
  }

  /** Stores a secretariat's name, because the session may lack it after a change of position. */
  storeSvmName(svm: { svm_id?: number | string; svm_nm?: string } | null | undefined) {
    if (svm?.svm_id) this.store.set(`${SVM_NAME_PREFIX}${svm.svm_id}`, svm.svm_nm);
  }

  /** Deletes the parts of drafts for which `isOutdated` returns true. A name looks like `12/502/close 7/remarks`. */
  async delete(isOutdated: (name: string) => boolean) {
    const outdated = (await this.readPartNames()).filter(isOutdated);
    await this.store.remove(...outdated.map((name) => `${DRAFT_PREFIX}${name}`));
  }
}
