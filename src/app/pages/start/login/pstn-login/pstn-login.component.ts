import { Component, inject, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import locationOutline from '@icons/location-outline.svg';
import { hasLevel } from '@app/providers/roles';
import { sameId } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { PositionItem } from '@app/providers/api-service/session.records';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { AuthFrameComponent } from '../auth-frame/auth-frame.component';
import { LoginFlow } from '../login-flow';

addIcons({ locationOutline });

/** Asks in which position the user wants to work. During a login, a single position is opened without asking. */
@Component({
  selector: 'app-pstn-login',
  imports: [UI_COMPONENTS, AuthFrameComponent],
  templateUrl: './pstn-login.component.html',
  styleUrl: './pstn-login.component.css',
})
export default class PstnLoginComponent {
  private readonly session = inject(Session);
  private readonly loginFlow = inject(LoginFlow);

  protected readonly account = this.session.tokenPayload();
  protected readonly positions = this.account?.PstnsList ?? [];
  protected readonly currentPosition = this.positions.find(({ pstn_id }) =>
    sameId(pstn_id, this.session.storedText('pstn_id')()),
  );
  protected readonly selectedPosition = signal(this.currentPosition);

  constructor() {
    if (!this.account) console.warn('Invalid token format');
    if (this.positions.length !== 1 || this.session.hasPosition()) return;
    this.selectedPosition.set(this.positions[0]);
    this.submit();
  }

  protected submit() {
    return this.loginFlow.loginToPosition(this.selectedPosition(), this.account?.usr_id);
  }

  protected describeWorkplace(position: PositionItem) {
    const { svm_nm, ulb_nm, type } = position;
    const town = [ulb_nm, type && `(${type})`].filter(Boolean).join(' ');
    return svm_nm && hasLevel('secretariat', position) ? `${svm_nm} - ${town}` : town;
  }
}
