import { Component, computed, inject } from '@angular/core';
import { Router } from '@angular/router';
import { addIcons } from '@app/providers/icons';
import chatbox from '@icons/chatbox.svg';
import chatboxOutline from '@icons/chatbox-outline.svg';
import home from '@icons/home.svg';
import homeOutline from '@icons/home-outline.svg';
import notifications from '@icons/notifications.svg';
import notificationsOutline from '@icons/notifications-outline.svg';
import ticket from '@icons/ticket.svg';
import ticketOutline from '@icons/ticket-outline.svg';
import { CurrentSecretariat } from '@app/providers/api-service/current-secretariat';
import { KEEP_CHOICES, Screens } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';

addIcons({
  chatbox,
  chatboxOutline,
  home,
  homeOutline,
  notifications,
  notificationsOutline,
  ticket,
  ticketOutline,
});

/** An open screen, as the UI kit's router outlet describes it. */
interface OpenScreen {
  id: number;
  element: HTMLElement;
  /** the screen's stack: each tab has one, such as `tickets` */
  stackId?: string;
}

/** The frame of most screens, with the tab bar below. */
@Component({
  selector: 'app-tabs',
  imports: [UI_COMPONENTS],
  template: `
    <div class="screen">
      <ion-router-outlet tabs="true" (stackWillChange)="onScreenChange($event.enteringView)" />
    </div>
    <ion-tab-bar>
      @for (tab of tabs(); track tab.label) {
        <ion-tab-button
          [tab]="tab.target"
          [href]="'/app/tabs/' + tab.target"
          [selected]="tab.selected"
          (ionTabButtonClick)="screens.navigateRoot('/app/tabs/' + tab.target, { info: keepChoices })"
        >
          <ion-icon [name]="tab.selected ? tab.icon : tab.icon + '-outline'" aria-hidden="true" />
          <span>{{ tab.label | translate }}</span>
        </ion-tab-button>
      }
    </ion-tab-bar>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
    }
    ion-tab-bar {
      height: 60px;
    }
    /* Each tab is as wide as its name, so that all four fit a small phone. */
    ion-tab-button {
      --padding-start: 4px;
      --padding-end: 4px;
      flex: 1 0 auto;
      min-width: 48px;
    }
    ion-icon {
      margin: 6px 0 2px;
      font-size: 22px;
    }
    span {
      margin-bottom: 6px;
      font-size: min(0.8125rem, 4vw / var(--app-zoom));
      letter-spacing: 0;
      line-height: 1.2;
      white-space: nowrap;
    }
    /* The tab bar already leaves room for the phone's safe area at the bottom. */
    .screen {
      --ion-safe-area-bottom: 0px;
      position: relative;
      flex: 1;
      contain: layout size style;
    }
  `,
  host: {
    '(ionViewWillEnter)': 'forwardEvent($event)',
    '(ionViewDidEnter)': 'forwardEvent($event)',
    '(ionViewWillLeave)': 'forwardEvent($event)',
    '(ionViewDidLeave)': 'forwardEvent($event)',
  },
})
export class TabsPage {
  protected readonly screens = inject(Screens);
  protected readonly keepChoices = KEEP_CHOICES;
  private readonly router = inject(Router);
  private readonly currentSecretariat = inject(CurrentSecretariat);

  /** The tab in the address, such as `tickets` in `/app/tabs/tickets/Escalated`. */
  private readonly selectedTab = computed(() => {
    const address = this.router.lastSuccessfulNavigation()?.finalUrl;
    return address?.root.children['primary']?.segments[2]?.path;
  });

  protected readonly tabs = computed(() =>
    [
      { label: 'Home', icon: 'home', target: 'tickets' },
      {
        label: 'Grievances',
        icon: 'ticket',
        target: this.currentSecretariat.id() ? 'grievances' : 'grievances/Ulbsvms/List',
      },
      { label: 'Feedbacks', icon: 'chatbox', target: 'feedback' },
      { label: 'Notifications', icon: 'notifications', target: 'notifications' },
    ].map((tab) => ({ ...tab, selected: tab.target.split('/')[0] === this.selectedTab() })),
  );

  private currentScreen?: OpenScreen;
  /** The screen that was open when the user last left the tabs. */
  private screenWhenTabsWereLeft?: OpenScreen;
  /** Open screens that belong to no tab, such as the profile. */
  private screensWithoutTab: OpenScreen[] = [];

  /** Passes events such as `ionViewWillLeave` on to the open tab's screen, which doesn't get them otherwise. */
  protected forwardEvent({ type }: Event) {
    if (type.endsWith('Leave')) this.screenWhenTabsWereLeft = this.currentScreen;
    if (this.screenWhenTabsWereLeft === this.currentScreen)
      this.currentScreen?.element.dispatchEvent(new CustomEvent(type));
  }

  /** Makes the router outlet close screens without a tab, like the profile, when users go back or open a tab. */
  protected onScreenChange(entering: OpenScreen) {
    const isTab = this.tabs().some(({ target }) => target.split('/')[0] === entering.stackId);
    const isClosing = ({ id }: OpenScreen) => isTab || id > entering.id;
    for (const screen of this.screensWithoutTab.filter(isClosing)) screen.stackId = entering.stackId;
    this.screensWithoutTab = this.screensWithoutTab.filter(
      (screen) => !isClosing(screen) && screen !== entering,
    );
    if (!isTab) this.screensWithoutTab.push(entering);
    this.currentScreen = entering;
  }
}
