import { Component, computed, inject, signal } from '@angular/core';
import { IonItemSliding } from '@ionic/angular/ion-item-sliding';
import { addIcons } from '@app/providers/icons';
import imagesOutline from '@icons/images-outline.svg';
import locationOutline from '@icons/location-outline.svg';
import options from '@icons/options.svg';
import settingsOutline from '@icons/settings-outline.svg';
import { Messages } from '@app/providers/messages';
import { Screens } from '@app/providers/screens/screens';
import { UserData } from '@app/providers/user-data';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Modals } from '@app/ui/page/modals';
import { AlertsFilterPage } from '../alerts-filter/alerts-filter.page';
import { ALERTS, AlertRecord } from '../alerts.records';
import { getTimeline } from '../timeline';

addIcons({ imagesOutline, locationOutline, options, settingsOutline });

@Component({
  selector: 'page-alerts-list',
  imports: [UI_COMPONENTS],
  templateUrl: './alerts-lst.page.html',
  styleUrl: './alerts-lst.page.css',
})
export default class AlertsLstPage {
  private readonly favorites = inject(UserData);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  protected readonly screens = inject(Screens);

  protected readonly queryText = signal('');
  private readonly tracks = signal<string[]>([]);
  protected readonly groups = computed(() => getTimeline(ALERTS, this.queryText(), this.tracks()));

  protected async presentFilter() {
    const tracks = await this.modals.open<AlertsFilterPage, string[]>(AlertsFilterPage, {
      selectedTracks: this.tracks(),
    });
    if (tracks) this.tracks.set(tracks);
  }

  protected async addFavorite(row: IonItemSliding, { name }: AlertRecord) {
    if (!this.favorites.hasFavorite(name)) {
      this.favorites.addFavorite(name);
      this.messages.toast(`${name} was successfully added as a favorite.`, 3000, {
        button: 'Close',
        outcome: 'success',
      });
    } else if (
      await this.messages.confirm(
        'Favorite already added',
        'Would you like to remove this session from your favorites?',
        'Remove',
      )
    ) {
      this.favorites.removeFavorite(name);
    }
    row.close();
  }
}
