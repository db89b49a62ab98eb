import { Location } from '@angular/common';
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { NavController } from '@ionic/angular/nav-controller';
import { isSet } from '../../../providers/api-service/same-id';
import { Session } from '../../../providers/api-service/session';
import { DeviceApp } from '../../../providers/device/app';
import { VersionDetail } from '../../../providers/version-check';
import { AuthFrameComponent } from '../auth-frame/auth-frame.component';

/** The server's notice about a newer version, with the ways on that it allows. */
@Component({
  selector: 'app-app-update',
  imports: [AuthFrameComponent, IonButton],
  template: `
    <app-auth-frame lights>
      <div [innerHTML]="detail.ntce_msg_tx"></div>
      <p>Version :{{ detail.vrsn_id }}</p>
      @if (isSet(detail.shw_updt_btn_in)) {
        <ion-button expand="block" (click)="update()">Update</ion-button>
      }
      @if (isSet(detail.shw_skp_btn_in)) {
        <p class="app-links">
          Will do it Later? <ion-button fill="clear" (click)="skpUpdate()">Skip</ion-button>
        </p>
      }
    </app-auth-frame>
  `,
})
export class AppUpdateComponent {
  private readonly device = inject(DeviceApp);
  private readonly session = inject(Session);
  private readonly nav = inject(NavController);

  protected readonly isSet = isSet;
  /** The screen that opens the notice hands it over. */
  protected readonly detail = (inject(Location).getState() as { data?: VersionDetail } | null)?.data ?? {};

  protected update() {
    this.device.openStore(this.detail.andrd_pkge_id ?? '');
  }

  protected skpUpdate() {
    this.nav.navigateRoot(this.session.open() ? '/app/tabs/tickets' : 'userlogin');
  }
}
