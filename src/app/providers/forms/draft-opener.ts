import { Injectable, inject } from '@angular/core';
import { Session } from '../api-service/session';
import { Messages } from '../messages';
import { CurrentSecretariat } from '../api-service/current-secretariat';
import { sameId } from '../compare';
import { Screens } from '../screens/screens';
import { DraftSummary, svmIdOf } from './drafts';

const NOT_SENT_TEXT =
  "Not sent yet. Open the form here again to go on. If you can't find it, a colleague may have done it already.";

/** Opens the screen of an unsent form. */
@Injectable({ providedIn: 'root' })
export class DraftOpener {
  private readonly messages = inject(Messages);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);
  private readonly currentSecretariat = inject(CurrentSecretariat);

  /** Switches to the form's secretariat first, because each secretariat has its own drafts. */
  async open(name: string, { at, record, unsure }: DraftSummary) {
    const svm = this.session.svmData()?.find(({ svm_id }) => sameId(svm_id, svmIdOf(name)));
    const isOtherSvm = !!svm && !sameId(svm.svm_id, this.currentSecretariat.id());
    if (svm) this.session.selectSvm(svm);
    if (isOtherSvm) await this.messages.showAlert(`You are in ${svm.svm_nm} now.`, '', 'OK');
    if (!unsure) this.messages.toast(NOT_SENT_TEXT, 8000, { outcome: 'news' });
    // An open screen may still show another secretariat's records, so reload it.
    return this.screens.open(at, record, { onSameUrlNavigation: 'reload' });
  }
}
