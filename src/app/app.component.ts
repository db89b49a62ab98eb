import { Component, computed, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonApp } from '@ionic/angular/ion-app';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { IonSplitPane } from '@ionic/angular/ion-split-pane';
import { Cover } from './providers/cover';
import { Session } from './providers/api-service/session';
import { Screens } from './providers/screens';
import { SideMenuComponent } from './side-menu/side-menu.component';
import { startUp } from './start-up';
import { LoadingComponent } from './ui/loading/loading.component';

/** The frame: the menu of whoever is logged in, the screen, and what covers both while something loads. */
@Component({
  selector: 'app-root',
  imports: [IonApp, IonRouterOutlet, IonSplitPane, LoadingComponent, SideMenuComponent],
  template: `
    <ion-app>
      <ion-split-pane contentId="screen">
        @if (session.entered()) {
          @defer (on idle) {
            <app-side-menu />
          }
        }
        <ion-router-outlet id="screen" />
      </ion-split-pane>
      @if (loading()) {
        <app-loading (left)="stopWaiting()" />
      }
    </ion-app>
  `,
})
export class AppComponent {
  private readonly cover = inject(Cover);
  private readonly router = inject(Router);
  private readonly screens = inject(Screens);

  protected readonly session = inject(Session);
  /** A request, or the code of the next screen. */
  protected readonly loading = computed(
    () => this.cover.on() || (!!this.router.currentNavigation() && !this.screens.asks()),
  );

  constructor() {
    startUp();
  }

  protected stopWaiting() {
    this.cover.leave();
    this.router.currentNavigation()?.abort();
  }
}
