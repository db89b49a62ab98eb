import { Component, inject, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { SCREEN_ROUTE } from '@testing/screen';
import { settle, tap, until } from '@testing/server';
import { DraftForm } from '@app/providers/forms/draft-form';
import { CurrentScreen } from '@app/providers/screens/current-screen';
import { SheetComponent } from '../sheet/sheet.component';
import { PageComponent } from './page.component';
import { Modals } from './modals';

@Component({
  selector: 'app-a-form',
  imports: [PageComponent],
  template: `
    <app-page heading="Report" [draftForm]="draftForm">
      <button type="button" (click)="text.set('typed')">
        {{ draftForm.hasUnsavedChanges() ? 'Typed' : 'Type' }}
      </button>
      <button type="button" (click)="modals.close('sent')">Send</button>
    </app-page>
  `,
})
class AFormComponent {
  protected readonly modals = inject(Modals);
  protected readonly text = signal('');
  readonly draftForm = new DraftForm(() => 'a form', { text: this.text });
}

@Component({
  selector: 'app-with-sheet',
  imports: [PageComponent, SheetComponent],
  template: `
    <app-page heading="Filter">
      <app-sheet heading="Day" [open]="true"
        ><button (click)="modals.close('reset')">Reset</button></app-sheet
      >
    </app-page>
  `,
})
class WithSheetComponent {
  protected readonly modals = inject(Modals);
}

@Component({ selector: 'app-a-notice', imports: [PageComponent], template: `<app-page heading="News" />` })
class ANoticeComponent {}

describe('a modal', () => {
  const button = (text: string) => () =>
    [...document.querySelectorAll<HTMLElement>('ion-modal ion-button, button')].find(
      (it) => it.textContent.trim() === text,
    );
  const open = async (typed: boolean) => {
    let closed = false;
    TestBed.inject(Modals)
      .open(AFormComponent)
      .then(() => (closed = true));
    if (typed) {
      await tap(button('Type'));
      await until(() => expect(button('Typed')()).toBeTruthy());
    }
    return () => closed;
  };

  it('asks before it discards unsaved changes', async () => {
    const closed = await open(true);
    await tap(button('Close'));
    await tap(button('Keep editing'));
    await until(() => expect(document.querySelector('ion-alert')).toBeNull());
    expect(closed()).toBe(false);

    await tap(button('Close'));
    await tap(button('Discard'));
    await until(() => expect(closed()).toBe(true));
  });

  it('closes without a question when nothing was entered', async () => {
    const closed = await open(false);
    await tap(button('Close'));
    await until(() => expect(closed()).toBe(true));
  });

  it('closes without a question when its form has been sent', async () => {
    const closed = await open(true);
    await tap(button('Send'));
    await until(() => expect(closed()).toBe(true));
  });

  it('closes itself, not the modal above it, when its form has been sent', async () => {
    const sent = TestBed.inject(Modals).open(AFormComponent);
    const send = await until(() => {
      const found = button('Send')();
      expect(found).toBeTruthy();
      return found!;
    });
    TestBed.inject(Modals).open(ANoticeComponent);
    await until(() => expect(document.querySelectorAll('ion-modal.show-modal')).toHaveLength(2));
    send.click();
    expect(await sent).toBe('sent');
    expect(document.querySelector('ion-modal.show-modal app-a-notice')).not.toBeNull();
  });

  it('closes when a button in its sheet calls close()', async () => {
    const closed = TestBed.inject(Modals).open(WithSheetComponent);
    await until(() => expect(document.querySelectorAll('ion-modal.show-modal')).toHaveLength(2));
    await tap(button('Reset'));
    expect(await closed).toBe('reset');
  });

  it.each([
    ['the connection is lost', false, 'Failed to open the screen. Please try again later.'],
    ['the app is too old', true, 'Failed to open the screen. Please reload the app.'],
  ])('shows a toast when its code cannot be loaded because %s', async (_, ok, message) => {
    vi.spyOn(window, 'fetch').mockResolvedValue({ ok } as Response);
    const lost = Promise.reject<typeof AFormComponent>(new TypeError('Failed to fetch'));
    expect(await TestBed.inject(Modals).open(lost)).toBeUndefined();
    await until(() => expect(document.querySelector('ion-toast')?.message).toBe(message));
  });

  it('can be reopened after the back button has closed it during its opening animation', async () => {
    const goBack = ({ target }: Event) => (target as HTMLIonModalElement).dismiss(undefined, 'backdrop');
    document.addEventListener('ionModalWillPresent', goBack, { once: true });
    const closed = await open(false);
    await until(() => expect(closed()).toBe(true));
    await open(false);
    await until(() => expect(button('Close')()).toBeTruthy());
  });

  it('opens once after a double tap', async () => {
    open(false);
    open(false);
    await until(() => expect(button('Close')()).toBeTruthy());
    await settle(50);
    expect(document.querySelectorAll('ion-modal')).toHaveLength(1);
  });
});

@Component({
  selector: 'app-late-form',
  imports: [AFormComponent, PageComponent],
  template: `
    @if (loaded()) {
      <app-a-form />
    } @else {
      <app-page heading="Loading" />
    }
  `,
})
class LateFormComponent {
  readonly loaded = signal(false);
}

it('PageComponent registers a draft form that appears after the screen was entered', async () => {
  TestBed.configureTestingModule({ providers: [SCREEN_ROUTE] });
  const screen = TestBed.createComponent(LateFormComponent);
  screen.nativeElement.classList.add('ion-page');
  await screen.whenStable();
  screen.nativeElement.dispatchEvent(new CustomEvent('ionViewWillEnter'));
  expect(TestBed.inject(CurrentScreen).draftForm?.()).toBeUndefined();
  screen.componentInstance.loaded.set(true);
  await screen.whenStable();
  expect(TestBed.inject(CurrentScreen).draftForm?.()).toBeDefined();

  // A screen's form is forgotten when the user leaves. Otherwise the next screen would ask about it.
  screen.nativeElement.dispatchEvent(new CustomEvent('ionViewWillLeave'));
  expect(TestBed.inject(CurrentScreen).draftForm).toBeUndefined();
});

it('PageComponent sets the tab title when the screen is entered before it is first rendered', async () => {
  TestBed.configureTestingModule({ providers: [SCREEN_ROUTE] });
  const screen = TestBed.createComponent(AFormComponent);
  screen.nativeElement.dispatchEvent(new CustomEvent('ionViewWillEnter'));
  await screen.whenStable();
  expect(document.title).toBe('Report');
  expect(TestBed.inject(CurrentScreen).draftForm?.()).toBeDefined();
});

it('PageComponent stores a draft with the address of its own screen when the user has already left', async () => {
  TestBed.configureTestingModule({ providers: [SCREEN_ROUTE] });
  const address = location.href;
  onTestFinished(() => history.replaceState(null, '', address));
  history.replaceState(null, '', '/report?id=7');
  const screen = TestBed.createComponent(AFormComponent);
  history.replaceState(null, '', '/reports');
  screen.nativeElement.dispatchEvent(new CustomEvent('ionViewWillEnter'));
  await screen.whenStable();
  expect(screen.componentInstance.draftForm.screen()?.at).toBe('/report?id=7');
});
