import { Component, inject, input } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonMenuButton } from '@ionic/angular/ion-menu-button';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { notificationsOutline } from 'ionicons/icons';
import { ApiService } from '../../providers/api-service/api.service';
import { Ask } from '../../providers/api-service/ask';
import { Loaded } from '../../providers/loaded';
import { route } from '../../providers/api-service/route';
import { closeModals } from '../../providers/close-modals';
import { LoadStateComponent } from '../../ui/load-state/load-state.component';
import { ModalFrameComponent } from '../../ui/modal-frame/modal-frame.component';
import { PagedDirective } from '../../ui/paged-list/paged-list.component';
import { TemplateDirective } from '../../ui/template.directive';
import { BlackSpotNotice, NotificationItem } from './notifications.records';

addIcons({ notificationsOutline });

const NOT_LOADED = 'Session got expired/ Internet connection lost, please check.';

/** The user's notices. Each leads to the ticket or the black spot that it is about. */
@Component({
  selector: 'app-push-notifications',
  imports: [
    IonButtons,
    IonCard,
    IonContent,
    IonHeader,
    IonIcon,
    IonMenuButton,
    IonTitle,
    IonToolbar,
    LoadStateComponent,
    ModalFrameComponent,
    PagedDirective,
    TemplateDirective,
    TranslatePipe,
  ],
  templateUrl: './push-notifications.component.html',
  styleUrl: './push-notifications.component.css',
})
export class PushNotificationsComponent {
  private readonly api = inject(ApiService);
  private readonly ask = inject(Ask);
  private readonly nav = inject(NavController);

  /** Opened above another screen, by a tap on a notice of the phone. */
  readonly above = input(false);

  protected readonly msgData = new Loaded<NotificationItem[]>([]);

  ionViewWillEnter() {
    this.getMsgData();
  }

  protected getMsgData() {
    const notices = this.api.get<NotificationItem[]>('alerts/push-notifications/all/0');
    return this.ask.loadOld(this.msgData, notices, { refused: NOT_LOADED, failed: NOT_LOADED, ms: 2000 });
  }

  protected async openNotification(notice: NotificationItem) {
    const { tckt_id, blck_spt_id, lnch_pg_url } = notice;
    if (!tckt_id && !blck_spt_id) return void this.api.presentToast(7000, 'no ticket found');
    if (!(await closeModals('cancel'))) return;
    this.markRead(notice);
    if (tckt_id) await this.nav.navigateForward(lnch_pg_url, { queryParams: { tckt_id } });
    else await this.openBlackSpot(notice);
  }

  private async openBlackSpot({ blck_spt_id, lnch_pg_url }: NotificationItem) {
    const failed = 'The black spot could not be loaded.';
    const spots = await this.ask.data(
      this.api.get<BlackSpotNotice[]>(route`blckspt/blackspot/notifications/${blck_spt_id}`),
      { failed, refused: failed, once: this },
    );
    if (!spots) return;
    if (!spots.length) return void this.api.presentToast(3000, 'This black spot no longer exists.');
    const { qc_sts: aprv_sts, ...spot } = spots[0];
    await this.nav.navigateForward(lnch_pg_url, { state: { ...spot, aprv_sts } });
  }

  private markRead({ ntfy_id }: NotificationItem) {
    this.ask.done(this.api.post('alerts/push-notifications/status', { ntfy_id }), {
      overlay: false,
      refused: '',
    });
  }
}
