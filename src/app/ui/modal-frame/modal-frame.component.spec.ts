import { Component, input } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { settle, tap, until } from '../../../testing/server';
import { SheetComponent } from '../sheet/sheet.component';
import { ModalFrameComponent } from './modal-frame.component';
import { Modals } from './modals';

@Component({
  selector: 'app-a-form',
  imports: [ModalFrameComponent],
  template: `<app-modal-frame heading="Report" [unsaved]="typed()">Text</app-modal-frame>`,
})
class AFormComponent {
  readonly typed = input(false);
}

@Component({
  selector: 'app-with-sheet',
  imports: [ModalFrameComponent, SheetComponent],
  template: `<app-modal-frame heading="Filter"><app-sheet heading="Day" [open]="true" /></app-modal-frame>`,
})
class WithSheetComponent {}

describe('a modal', () => {
  const button = (text: string) => () =>
    [...document.querySelectorAll<HTMLElement>('ion-modal ion-button, ion-alert button')].find(
      (it) => it.textContent.trim() === text,
    );
  const open = (typed: boolean) => {
    let closed = false;
    TestBed.inject(Modals)
      .open(AFormComponent, { typed })
      .then(() => (closed = true));
    return () => closed;
  };

  it('asks before it throws away what was entered', async () => {
    const closed = open(true);
    await tap(button('Close'));
    await tap(button('Keep editing'));
    await until(() => expect(document.querySelector('ion-alert')).toBeNull());
    expect(closed()).toBe(false);

    await tap(button('Close'));
    await tap(button('Discard'));
    await until(() => expect(closed()).toBe(true));
  });

  it('closes without a question when nothing was entered', async () => {
    const closed = open(false);
    await tap(button('Close'));
    await until(() => expect(closed()).toBe(true));
  });

  it('closes without a question when what was entered is sent', async () => {
    const closed = open(true);
    await until(() => expect(button('Close')()?.checkVisibility()).toBe(true));
    await TestBed.inject(Modals).close();
    await until(() => expect(closed()).toBe(true));
  });

  it('closes from within its own sheet', async () => {
    const closed = TestBed.inject(Modals).open(WithSheetComponent);
    await until(() => expect(document.querySelectorAll('ion-modal.show-modal')).toHaveLength(2));
    await TestBed.inject(Modals).close('reset');
    expect(await closed).toBe('reset');
  });

  it('opens once, however often it is tapped', async () => {
    open(false);
    open(false);
    await until(() => expect(button('Close')()).toBeTruthy());
    await settle(50);
    expect(document.querySelectorAll('ion-modal')).toHaveLength(1);
  });
});
