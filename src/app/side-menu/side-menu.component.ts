import { Component, computed, effect, inject, linkedSignal, signal, untracked } from '@angular/core';
import { Router } from '@angular/router';
import { MenuController } from '@ionic/angular/menu-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { addIcons } from '@app/providers/icons';
import briefcaseOutline from '@icons/briefcase-outline.svg';
import chevronDown from '@icons/chevron-down.svg';
import chevronUp from '@icons/chevron-up.svg';
import ellipse from '@icons/ellipse.svg';
import headsetOutline from '@icons/headset-outline.svg';
import idCardOutline from '@icons/id-card-outline.svg';
import layersOutline from '@icons/layers-outline.svg';
import locationOutline from '@icons/location-outline.svg';
import logOutOutline from '@icons/log-out-outline.svg';
import personOutline from '@icons/person-outline.svg';
import swapHorizontal from '@icons/swap-horizontal.svg';
import { Api } from '@app/providers/api-service/api';
import { decodeBase64 } from '@app/providers/api-service/base64';
import { sameId } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { MenuItem } from '@app/providers/api-service/session.records';
import { CurrentSecretariat } from '@app/providers/api-service/current-secretariat';
import { isFocusLost } from '@app/providers/focus';
import { Loadable } from '@app/providers/loadable';
import { ORGANISATION_NAMES } from '@app/providers/names';
import { SignOut } from '@app/providers/sign-out';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Modals } from '@app/ui/page/modals';

addIcons({
  briefcaseOutline,
  chevronDown,
  chevronUp,
  ellipse,
  headsetOutline,
  idCardOutline,
  layersOutline,
  locationOutline,
  logOutOutline,
  personOutline,
  swapHorizontal,
});

/** The side menu: the user and their secretariat, the screens that the server lists for their position, and logout. */
@Component({
  selector: 'app-side-menu',
  imports: [UI_COMPONENTS],
  templateUrl: './side-menu.component.html',
  styleUrl: './side-menu.component.css',
})
export class SideMenuComponent {
  private readonly api = inject(Api);
  private readonly menuController = inject(MenuController);
  private readonly modals = inject(Modals);
  private readonly navController = inject(NavController);
  private readonly router = inject(Router);
  private readonly session = inject(Session);
  private readonly signOut = inject(SignOut);

  protected readonly department = ORGANISATION_NAMES.department;
  protected readonly user = this.session.user;
  protected readonly role = this.session.role;
  protected readonly workplace = this.session.workplace;
  protected readonly svmName = inject(CurrentSecretariat).name;
  protected readonly hasSeveralPositions = computed(
    () => (this.session.account()?.PstnsList?.length ?? 0) > 1,
  );
  protected readonly version = computed(() => decodeBase64(this.session.storedText('versn_nu')() ?? ''));

  /** The menu is disabled on the tutorial, which has its own exit button. */
  protected readonly isTutorial = computed(() => {
    this.router.lastSuccessfulNavigation();
    return this.router.url === '/tutorial';
  });

  /** While the menu slides in: resolves to true once it is open, to false if the user pushes it back. */
  private pendingOpening?: Promise<boolean>;
  protected readonly menu = new Loadable<MenuItem[]>([]);
  protected readonly expandedGroup = signal<MenuItem | undefined>(undefined);
  /** The entry that was opened last. Reset when a new menu is loaded. */
  private readonly openedEntry = linkedSignal<MenuItem[], MenuItem | undefined>({
    source: this.menu.value,
    computation: () => undefined,
  });

  constructor() {
    effect(() => {
      const stored = this.session.menu();
      if (this.session.user())
        untracked(() => (stored?.length ? this.menu.setData(stored) : this.loadMenu()));
    });
  }

  protected trackOpening({ target }: Event) {
    this.pendingOpening = new Promise((done) => {
      target!.addEventListener('ionDidOpen', () => done(true), { once: true });
      target!.addEventListener('ionDidClose', () => done(false), { once: true });
    });
  }

  /** Returns the focus to the menu button when the menu is closed by keyboard: the UI kit loses it. */
  protected restoreFocus() {
    this.pendingOpening = undefined;
    const buttons = [...document.querySelectorAll<HTMLElement>('ion-menu-button')];
    const button = buttons.find((it) => it.offsetParent);
    if (isFocusLost()) button?.shadowRoot?.querySelector('button')?.focus({ preventScroll: true });
  }

  protected isOpenedEntry({ mnu_itm_id }: MenuItem) {
    return sameId(mnu_itm_id, this.openedEntry()?.mnu_itm_id);
  }

  /** Expands or collapses a group; at most one is expanded. Does nothing for an entry that isn't a group. */
  protected toggleGroup(group: MenuItem) {
    if (group.prnt_mnu_itm_id) this.expandedGroup.update((open) => (open === group ? undefined : group));
  }

  protected async gotoPage(entry: MenuItem, group: MenuItem) {
    this.toggleGroup(group);
    const url = entry.mnu_itm_url_tx ?? '';
    if (url === 'login') return this.logout();
    if (url === 'LogoutWhenServerErr') return this.signOut.logOut('login');
    if (!(await this.close())) return;
    this.openedEntry.set(entry);
    await this.navController.navigateForward(url);
  }

  protected async logout() {
    if (await this.close()) await this.signOut.logOut();
  }

  /** Opens "Select Position". The current position stays logged in until another one is chosen. */
  protected async switchPosition() {
    if (await this.close()) await this.navController.navigateRoot('/pstn');
  }

  protected openSupportModal() {
    const support = import('@app/pages/start/login/support/support.component');
    return this.modals.open(support.then((m) => m.SupportComponent));
  }

  /**
   * Closes the menu. The UI kit can't close it while it slides in, so this waits for that. Returns false if the user
   * has pushed it back meanwhile: the tap on the entry is then ignored.
   */
  private async close() {
    if ((await this.pendingOpening) === false) return false;
    await this.menuController.close();
    return true;
  }

  /** Loads the menu of the current position, and stores it. An empty one isn't stored, so the next start asks again. */
  private loadMenu() {
    const { loginId } = this.session;
    this.menu.clear();
    return this.api.load<MenuItem[]>(this.menu, 'auth2/admin/app/menu', {
      quiet: true,
      convert: (entries) => {
        if (entries?.length && loginId === this.session.loginId) this.session.storeRecord('mnuDtls', entries);
        return entries ?? [];
      },
    });
  }
}
