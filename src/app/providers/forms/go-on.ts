import { Injectable, inject } from '@angular/core';
import { Session } from '../api-service/session';
import { Messages } from '../messages';
import { SvmInUse } from '../api-service/svm-in-use';
import { sameId } from '../same';
import { Screens } from '../screens/screens';
import { KeptForm, homeOf } from './kept-entries';

const GO_ON =
  "Not sent yet. Open the form here again to go on. If you can't find it, a colleague may have done it already.";

/** The way back to a form that is kept. */
@Injectable({ providedIn: 'root' })
export class GoOn {
  private readonly messages = inject(Messages);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);
  private readonly svm = inject(SvmInUse);

  /** In the secretariat that it was begun for: any other one has its own. */
  async open(name: string, { at, record, unsure }: KeptForm) {
    const svm = this.session.svmData()?.find(({ svm_id }) => sameId(svm_id, homeOf(name)));
    const isAnother = !!svm && !sameId(svm.svm_id, this.svm.id());
    if (svm) this.session.chooseSvm(svm);
    if (isAnother) await this.messages.tell(`You are in ${svm.svm_nm} now.`, '', 'OK');
    // What a colleague has done since looks there like the user's own; a form that comes back says so in place of this.
    if (!unsure) this.messages.toast(GO_ON, 8000, { outcome: 'news' });
    // A screen in sight may show another secretariat's records.
    return this.screens.open(at, record, { onSameUrlNavigation: 'reload' });
  }
}
