import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import send from '@icons/send.svg';
import star from '@icons/star.svg';
import starOutline from '@icons/star-outline.svg';
import { Messages } from '@app/providers/messages';
import { UserData } from '@app/providers/user-data';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { ALERTS } from '../alerts.records';

addIcons({ send, star, starOutline });

/** Shows one alert, which the user can mark as a favourite. So far, there are only sample alerts. */
@Component({
  selector: 'page-alerts-detail',
  imports: [UI_COMPONENTS],
  templateUrl: './alerts-detail.page.html',
  styleUrl: './alerts-detail.page.css',
})
export default class AlertsDetailPage {
  private readonly favorites = inject(UserData);
  private readonly messages = inject(Messages);

  readonly sessionId = input.required<string>();

  protected readonly session = computed(() =>
    ALERTS.flatMap(({ sessions }) => sessions).find(({ id }) => id === this.sessionId()),
  );
  protected readonly isFavorite = linkedSignal(() => this.favorites.hasFavorite(this.session()?.name ?? ''));

  protected toggleFavorite() {
    const name = this.session()?.name;
    if (!name) return;
    if (this.isFavorite()) this.favorites.removeFavorite(name);
    else this.favorites.addFavorite(name);
    this.isFavorite.update((isFavorite) => !isFavorite);
  }

  protected showNotAvailable() {
    this.messages.toast('Not available yet', 3000, { outcome: 'news' });
  }
}
