import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { tap, until } from '@testing/server';
import { closeTopOverlay, closeAllOverlays, closeModals } from '@app/providers/screens/overlays';
import { SheetComponent } from './sheet.component';

@Component({
  selector: 'app-with-comment',
  imports: [SheetComponent],
  template: `<app-sheet heading="Comment" [(open)]="open" (closedByUser)="given.set(given() + 1)" />`,
})
class WithCommentComponent {
  readonly open = signal(true);
  readonly given = signal(0);
}

describe('SheetComponent', () => {
  const modal = () => document.querySelector('ion-modal.show-modal');
  const press = (key: string) => document.dispatchEvent(new KeyboardEvent('keydown', { key }));

  it.each<[string, () => unknown, givenUp: number]>([
    ['a tap beside it', () => modal()!.shadowRoot!.querySelector('ion-backdrop')!.click(), 1],
    ['its close button', () => tap(() => modal()?.querySelector('ion-button')), 1],
    ['the Escape key', () => press('Escape'), 1],
    ["the phone's back button", closeTopOverlay, 1],
    ['a change to another screen', closeModals, 0],
    ['the end of the session', closeAllOverlays, 0],
  ])('emits closedByUser $2 times when the sheet is closed by %s', async (_, close, givenUp) => {
    const { componentInstance: screen } = TestBed.createComponent(WithCommentComponent);
    await until(() => expect(modal()?.getAnimations({ subtree: true })).toEqual([]));
    close();
    await until(() => expect(screen.open()).toBe(false));
    await until(() => expect(modal()).toBeNull());
    expect(screen.given()).toBe(givenUp);
  });
});
