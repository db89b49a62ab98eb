import { Component, inject } from '@angular/core';
import { isFlagSet } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { DeviceApp } from '@app/providers/device/app';
import { CurrentScreen } from '@app/providers/screens/current-screen';
import { Screens, openedRecord } from '@app/providers/screens/screens';
import { VersionCheck, VersionDetail } from '@app/providers/version-check';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { AuthFrameComponent } from '../auth-frame/auth-frame.component';

/** Shows the server's message about a new version. */
@Component({
  selector: 'app-app-update',
  imports: [UI_COMPONENTS, AuthFrameComponent],
  template: `
    <app-auth-frame hasBackgroundLights>
      @if (detail(); as detail) {
        <div [innerHTML]="detail.ntce_msg_tx"></div>
        <p>Version :{{ detail.vrsn_id }}</p>
        @if (isFlagSet(detail.shw_updt_btn_in)) {
          <ion-button expand="block" (click)="update(detail)">Update</ion-button>
        }
        @if (isFlagSet(detail.shw_skp_btn_in)) {
          <p class="app-links">
            Will do it Later? <ion-button fill="clear" (click)="skpUpdate()">Skip</ion-button>
          </p>
        }
      }
    </app-auth-frame>
  `,
})
export default class AppUpdateComponent {
  private readonly deviceApp = inject(DeviceApp);
  private readonly draftForm = inject(CurrentScreen).draftForm;
  private readonly session = inject(Session);
  private readonly screens = inject(Screens);
  private readonly versionCheck = inject(VersionCheck);

  protected readonly isFlagSet = isFlagSet;
  protected readonly detail = openedRecord<'/update'>();

  ionViewWillEnter() {
    if (!this.detail()) this.skpUpdate();
  }

  protected update({ andrd_pkge_id }: VersionDetail) {
    this.deviceApp.openStore(andrd_pkge_id ?? '');
  }

  /** Returns to the form that the update has interrupted. Without one, opens the first screen. */
  protected skpUpdate() {
    this.versionCheck.isDone ||= !!this.detail();
    if (this.draftForm?.()?.hasUnsavedChanges()) return this.screens.pop();
    return this.screens.navigateRoot(this.session.hasPosition() ? '/app/tabs/tickets' : '/');
  }
}
