import { Component, inject, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { AT_ITS_ADDRESS } from '@testing/screen';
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
      <button type="button" (click)="text.set('typed')">{{ draftForm.unsaved() ? 'Typed' : 'Type' }}</button>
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

  it('asks before it throws away what was entered', async () => {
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

  it('closes without a question when what was entered is sent', async () => {
    const closed = await open(true);
    await tap(button('Send'));
    await until(() => expect(closed()).toBe(true));
  });

  it('that is sent closes itself, though a notice has opened above it', async () => {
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

  it('closes from within its own sheet', async () => {
    const closed = TestBed.inject(Modals).open(WithSheetComponent);
    await until(() => expect(document.querySelectorAll('ion-modal.show-modal')).toHaveLength(2));
    await tap(button('Reset'));
    expect(await closed).toBe('reset');
  });

  it.each([
    ['the connection is lost', false, 'Failed to open the screen. Please try again later.'],
    ['the app is too old', true, 'Failed to open the screen. Please reload the app.'],
  ])('says so when its code does not come: %s', async (_, ok, message) => {
    vi.spyOn(window, 'fetch').mockResolvedValue({ ok } as Response);
    const lost = Promise.reject<typeof AFormComponent>(new TypeError('Failed to fetch'));
    expect(await TestBed.inject(Modals).open(lost)).toBeUndefined();
    await until(() => expect(document.querySelector('ion-toast')?.message).toBe(message));
  });

  it('can be opened again after the way back has closed it while it only opened', async () => {
    const goBack = ({ target }: Event) => (target as HTMLIonModalElement).dismiss(undefined, 'backdrop');
    document.addEventListener('ionModalWillPresent', goBack, { once: true });
    const closed = await open(false);
    await until(() => expect(closed()).toBe(true));
    await open(false);
    await until(() => expect(button('Close')()).toBeTruthy());
  });

  it('opens once, however often it is tapped', async () => {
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

it('asks about a form that comes when its screen is in sight already', async () => {
  TestBed.configureTestingModule({ providers: [AT_ITS_ADDRESS] });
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

it('names the screen in sight, also one that is entered before it is first rendered', async () => {
  TestBed.configureTestingModule({ providers: [AT_ITS_ADDRESS] });
  const screen = TestBed.createComponent(AFormComponent);
  screen.nativeElement.dispatchEvent(new CustomEvent('ionViewWillEnter'));
  await screen.whenStable();
  expect(document.title).toBe('Report');
  expect(TestBed.inject(CurrentScreen).draftForm?.()).toBeDefined();
});

it('is found again where it stood, though a slow phone enters it only on the way back', async () => {
  TestBed.configureTestingModule({ providers: [AT_ITS_ADDRESS] });
  const address = location.href;
  onTestFinished(() => history.replaceState(null, '', address));
  history.replaceState(null, '', '/report?id=7');
  const screen = TestBed.createComponent(AFormComponent);
  history.replaceState(null, '', '/reports');
  screen.nativeElement.dispatchEvent(new CustomEvent('ionViewWillEnter'));
  await screen.whenStable();
  expect(screen.componentInstance.draftForm.shownAt()?.at).toBe('/report?id=7');
});
