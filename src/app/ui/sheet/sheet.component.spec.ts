import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { tap, until } from '@testing/server';
import { backFromModal, closeAll, closeModals } from '@app/providers/screens/close-modals';
import { SheetComponent } from './sheet.component';

@Component({
  selector: 'app-with-comment',
  imports: [SheetComponent],
  template: `<app-sheet heading="Comment" [(open)]="open" (closed)="given.set(given() + 1)" />`,
})
class WithCommentComponent {
  readonly open = signal(true);
  readonly given = signal(0);
}

describe('a sheet', () => {
  const modal = () => document.querySelector('ion-modal.show-modal');
  const press = (key: string) => document.dispatchEvent(new KeyboardEvent('keydown', { key }));

  it.each<[string, () => unknown, givenUp: number]>([
    ['a tap beside it', () => modal()!.shadowRoot!.querySelector('ion-backdrop')!.click(), 1],
    ['its button', () => tap(() => modal()?.querySelector('ion-button')), 1],
    ['a key', () => press('Escape'), 1],
    ["the phone's way back", backFromModal, 1],
    ['a ticket that is opened from the notices above it', closeModals, 0],
    ['the end of the session', closeAll, 0],
  ])('is given up only by its user: closed by %s', async (_, close, givenUp) => {
    const { componentInstance: screen } = TestBed.createComponent(WithCommentComponent);
    await until(() => expect(modal()?.getAnimations({ subtree: true })).toEqual([]));
    close();
    await until(() => expect(screen.open()).toBe(false));
    await until(() => expect(modal()).toBeNull());
    expect(screen.given()).toBe(givenUp);
  });
});
