import { Injectable, inject } from '@angular/core';
import { ApiService } from './api-service/api.service';
import { route } from './api-service/route';
import { KeyValueStore } from './device/key-value-store';

/** The name that the small account pages keep on the phone, and plain readings of the login screens. */
@Injectable({ providedIn: 'root' })
export class UserData {
  private readonly store = inject(KeyValueStore);
  private readonly http = inject(ApiService);
  private readonly favorites: string[] = [];

  async signup(username: string) {
    await this.store.set('hasLoggedIn', true);
    await this.setUsername(username);
  }

  setUsername(username: string) {
    return this.store.set('username', username);
  }

  getUsername() {
    return this.store.get<string>('username');
  }

  chkVersion<T>(app_id: number, versn_nu: string, os: string) {
    return this.http.get<T>(route`open/app/version-detail/${app_id}/${versn_nu}/${os}`);
  }

  getCaptchaText<T>(rte: string) {
    return this.http.get<T>(rte);
  }

  hasFavorite(name: string) {
    return this.favorites.includes(name);
  }

  addFavorite(name: string) {
    this.favorites.push(name);
  }

  removeFavorite(name: string) {
    const index = this.favorites.indexOf(name);
    if (index >= 0) this.favorites.splice(index, 1);
  }
}
