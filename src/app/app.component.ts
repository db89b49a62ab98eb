import { Component, ViewContainerRef, computed, effect, inject, viewChild } from '@angular/core';
import { Router } from '@angular/router';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { LoadingOverlay } from './providers/loading-overlay';
import { CurrentScreen } from './providers/screens/current-screen';
import { Session } from './providers/api-service/session';
import { reportNothingLoaded } from './providers/screens/not-available';
import { startUp } from './start-up';
import { LoadingComponent } from './ui/loading/loading.component';
import { whenIdle } from './ui/when-idle';

/** The root component: the side menu, the current screen, and the overlay while something loads. */
@Component({
  selector: 'app-root',
  imports: [UI_COMPONENTS, LoadingComponent],
  template: `
    <ion-app>
      <ion-split-pane contentId="screen">
        @if (session.isLoggedIn()) {
          <ng-container #menu />
        }
        <ion-router-outlet id="screen" />
      </ion-split-pane>
      @if (isLoading()) {
        <app-loading
          [blocksKeyboard]="overlay.blocksKeyboard()"
          [text]="overlay.text()"
          (stopped)="stopWaiting()"
        />
      }
    </ion-app>
  `,
})
export class AppComponent {
  protected readonly overlay = inject(LoadingOverlay);
  private readonly currentScreen = inject(CurrentScreen);
  private readonly router = inject(Router);

  protected readonly session = inject(Session);
  /** Whether the user waits for a request, or for the next screen's code. */
  protected readonly isLoading = computed(
    () => this.overlay.isShown() || (!!this.router.currentNavigation() && !this.currentScreen.isAskingUser()),
  );

  private readonly menu = viewChild('menu', { read: ViewContainerRef });

  constructor() {
    startUp();
    effect(() => {
      const menu = this.menu();
      if (this.router.lastSuccessfulNavigation()) whenIdle(() => this.addSideMenu(menu));
    });
  }

  /** Adds the side menu after the first screen. If its code can't be loaded, the next navigation tries again. */
  private async addSideMenu(container: ViewContainerRef | undefined) {
    if (!container || container.length) return;
    const code = await import('./side-menu/side-menu.component').catch(() => undefined);
    if (code && container === this.menu() && !container.length)
      container.createComponent(code.SideMenuComponent);
  }

  protected stopWaiting() {
    this.overlay.stopWaiting();
    this.router.currentNavigation()?.abort();
    if (!this.router.lastSuccessfulNavigation()) reportNothingLoaded();
  }
}
