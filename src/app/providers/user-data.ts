import { Injectable, inject } from '@angular/core';
import { KeyValueStore } from './device/key-value-store';

/** Stores the user name. Favourites aren't stored: they are lost when the app closes. */
@Injectable({ providedIn: 'root' })
export class UserData {
  private readonly store = inject(KeyValueStore);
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
