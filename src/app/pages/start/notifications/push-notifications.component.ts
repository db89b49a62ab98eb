import { Component, inject } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import notificationsOutline from '@icons/notifications-outline.svg';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { closeModals } from '@app/providers/screens/overlays';
import { Loadable } from '@app/providers/loadable';
import { Screens } from '@app/providers/screens/screens';
import { BlackSpotSummary } from '@app/town/screen-params.records';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { BlackSpotNotice, NotificationItem } from './notifications.records';

addIcons({ notificationsOutline });

const NOT_LOADED_MESSAGE = 'Session got expired/ Internet connection lost, please check.';

/** The inbox with the user's push notifications. `InboxOpener` opens it when a new one arrives. */
@Component({
  selector: 'app-push-notifications',
  imports: [UI_COMPONENTS],
  templateUrl: './push-notifications.component.html',
  styleUrl: './push-notifications.component.css',
})
export default class PushNotificationsComponent {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly screens = inject(Screens);

  protected readonly msgData = new Loadable<NotificationItem[]>([]);

  protected load() {
    const texts = { refusalText: NOT_LOADED_MESSAGE, failed: NOT_LOADED_MESSAGE, messageMs: 2000 };
    return this.api.load(this.msgData, 'alerts/push-notifications/all/0', texts);
  }

  protected async openNotification({ ntfy_id, tckt_id, blck_spt_id, lnch_pg_url }: NotificationItem) {
    if (!tckt_id && !blck_spt_id) return this.messages.toast('no ticket found', 7000, { outcome: 'news' });
    if (!lnch_pg_url) return this.messages.toast('Not available yet', 3000);
    if (!(await closeModals())) return;
    this.api.get('alerts/push-notifications/status', { post: { ntfy_id }, quiet: true });
    if (!tckt_id) return this.openBlackSpot(blck_spt_id!, lnch_pg_url);
    // `lnch_pg_url` may contain query parameters that the screen needs.
    const queryParams = { ...Object.fromEntries(new URLSearchParams(lnch_pg_url.split('?')[1])), tckt_id };
    return this.screens.open(lnch_pg_url, undefined, { queryParams });
  }

  private async openBlackSpot(id: number | string, address: string) {
    const failed = 'The black spot could not be loaded.';
    const spots = await this.api.list<BlackSpotNotice>(route`blckspt/blackspot/notifications/${id}`, {
      overlay: true,
      failed,
      refusalText: failed,
    });
    if (spots === undefined) return;
    if (!spots?.length)
      return this.messages.toast('This black spot no longer exists.', 3000, { outcome: 'news' });
    const { qc_sts: aprv_sts, ...spot } = spots[0];
    await this.screens.open(address, { ...spot, aprv_sts } satisfies BlackSpotSummary);
  }
}
