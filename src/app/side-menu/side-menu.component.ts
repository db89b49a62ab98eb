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
import { Ask } from '@app/providers/api-service/ask';
import { decodeBase64 } from '@app/providers/api-service/base64';
import { sameId } from '@app/providers/same';
import { Session } from '@app/providers/api-service/session';
import { MenuItem } from '@app/providers/api-service/session.records';
import { SvmInUse } from '@app/providers/api-service/svm-in-use';
import { isFocusLost } from '@app/providers/focus';
import { Loaded } from '@app/providers/loaded';
import { NAMES } from '@app/providers/names';
import { SignOut } from '@app/providers/sign-out';
import { BLOCKS } from '@app/ui/blocks';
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

/** Who is logged in and where, the screens that the server lists for the position, and the ways out. */
@Component({
  selector: 'app-side-menu',
  imports: [BLOCKS],
  templateUrl: './side-menu.component.html',
  styleUrl: './side-menu.component.css',
})
export class SideMenuComponent {
  private readonly ask = inject(Ask);
  private readonly menus = inject(MenuController);
  private readonly modals = inject(Modals);
  private readonly nav = inject(NavController);
  private readonly router = inject(Router);
  private readonly session = inject(Session);
  private readonly signOut = inject(SignOut);

  protected readonly department = NAMES.department;
  protected readonly user = this.session.user;
  protected readonly role = this.session.role;
  protected readonly workplace = this.session.workplace;
  protected readonly svmName = inject(SvmInUse).name;
  protected readonly hasPositions = computed(() => (this.session.record()?.PstnsList?.length ?? 0) > 1);
  protected readonly version = computed(() => decodeBase64(this.session.text('versn_nu')() ?? ''));

  /** The tutorial is left by its own button. */
  protected readonly isTutorial = computed(() => {
    this.router.lastSuccessfulNavigation();
    return this.router.url === '/tutorial';
  });

  /** While it slides in: whether it will have opened, or the user pushes it back. */
  private opening?: Promise<boolean>;
  protected readonly menu = new Loaded<MenuItem[]>([]);
  protected readonly openGroup = signal<MenuItem | undefined>(undefined);
  /** The entry that was opened last; a new menu starts without one. */
  private readonly chosen = linkedSignal<MenuItem[], MenuItem | undefined>({
    source: this.menu.value,
    computation: () => undefined,
  });

  constructor() {
    effect(() => {
      const kept = this.session.menu();
      if (this.session.user()) untracked(() => (kept?.length ? this.menu.take(kept) : this.load()));
    });
  }

  protected slidesIn({ target }: Event) {
    this.opening = new Promise((done) => {
      target!.addEventListener('ionDidOpen', () => done(true), { once: true });
      target!.addEventListener('ionDidClose', () => done(false), { once: true });
    });
  }

  /** Whoever closes it with the keyboard is at its button again, which the kit has left. */
  protected goBack() {
    this.opening = undefined;
    const buttons = [...document.querySelectorAll<HTMLElement>('ion-menu-button')];
    const button = buttons.find((it) => it.offsetParent);
    if (isFocusLost()) button?.shadowRoot?.querySelector('button')?.focus({ preventScroll: true });
  }

  protected isChosen({ mnu_itm_id }: MenuItem) {
    return sameId(mnu_itm_id, this.chosen()?.mnu_itm_id);
  }

  /** At most one group is open. An entry that heads none changes nothing. */
  protected toggle(group: MenuItem) {
    if (group.prnt_mnu_itm_id) this.openGroup.update((open) => (open === group ? undefined : group));
  }

  protected async gotoPage(entry: MenuItem, group: MenuItem) {
    this.toggle(group);
    const url = entry.mnu_itm_url_tx ?? '';
    if (url === 'login') return this.logout();
    if (url === 'LogoutWhenServerErr') return this.signOut.leave('login');
    if (!(await this.close())) return;
    this.chosen.set(entry);
    await this.nav.navigateForward(url);
  }

  protected async logout() {
    if (await this.close()) await this.signOut.leave();
  }

  /** The position in use stays so until another one is chosen. */
  protected async switchPosition() {
    if (await this.close()) await this.nav.navigateRoot('/pstn');
  }

  protected openSupportModal() {
    const support = import('@app/pages/start/login/support/support.component');
    return this.modals.open(support.then((m) => m.SupportComponent));
  }

  /**
   * The kit doesn't close what still slides in: it would stay above the next screen. False when the user has pushed it
   * back instead: then a tap on it counts for nothing.
   */
  private async close() {
    if ((await this.opening) === false) return false;
    await this.menus.close();
    return true;
  }

  /** Asks for the position's entries, at each start until the server has sent some. */
  private load() {
    const { login } = this.session;
    this.menu.clear();
    return this.ask.load<MenuItem[]>(this.menu, 'auth2/admin/app/menu', {
      quiet: true,
      as: (entries) => {
        if (entries?.length && login === this.session.login) this.session.storeRecord('mnuDtls', entries);
        return entries ?? [];
      },
    });
  }
}
