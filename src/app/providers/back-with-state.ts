import { Location } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { NavigationEnd, Router, UrlSerializer, UrlTree } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { Platform } from '@ionic/angular/platform';
import { Session } from './api-service/session';

type Options = Parameters<NavController['navigateBack']>[1];

const addressOf = (url: string | UrlTree | unknown[]) => `/${[url].flat().join('/')}`.replace(/^\/+/, '/');

/**
 * What a screen was opened with travels as the navigation's state. Going back to it brings that again;
 * the kit itself brings back the address alone.
 */
@Injectable({ providedIn: 'root' })
export class BackWithState extends NavController {
  private readonly states = new Map<string, object>();

  constructor() {
    const location = inject(Location);
    const router = inject(Router);
    const session = inject(Session);
    super(inject(Platform), location, inject(UrlSerializer), router);
    router.events.subscribe((event) => {
      if (!(event instanceof NavigationEnd)) return;
      if (!session.entered()) this.states.clear();
      this.states.set(event.urlAfterRedirects, location.getState() as object);
    });
  }

  override navigateBack(url: string | UrlTree | unknown[], options?: Options) {
    return super.navigateBack(url, { state: this.states.get(addressOf(url)), ...options });
  }
}
