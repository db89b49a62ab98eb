import { Injector, afterEveryRender, afterNextRender, inject } from '@angular/core';

/** What the user is at, also within an element of the kit: that doesn't take the focus itself. */
export function focused() {
  const { activeElement } = document;
  return (activeElement?.shadowRoot?.activeElement ?? activeElement) as HTMLElement | null;
}

/** Whether what the user was at is gone: a screen reader would begin at the top of the app. */
export const isFocusLost = () => !document.activeElement || document.activeElement === document.body;

/** The user goes on at the heading of a screen, unless something there has the focus already. */
export function focusHeading(screen?: Element | null) {
  if (!isFocusLost()) return;
  const heading = screen?.querySelector<HTMLElement>('h1, h2');
  heading?.setAttribute('tabindex', '-1');
  heading?.focus({ preventScroll: true });
}

/** Whoever has used what is gone now, such as the button of a deleted row, goes on at the screen's heading. */
export function keepFocus() {
  let used: Element | undefined;
  let screen: Element | null = null;
  document.addEventListener('focusin', ({ target }) => {
    used = target as Element;
    screen = used.closest('.ion-page');
  });
  afterEveryRender({
    read: () => {
      if (!used || used.isConnected) return;
      used = undefined;
      // The kit first leads back to what has opened a window.
      setTimeout(() => focusHeading(screen));
    },
  });
}

/** The phone's keyboard takes its room from the page after the field has the focus, which may lie below then. */
export function keepFieldInSight() {
  const injector = inject(Injector);
  let height = innerHeight;
  const show = () => document.activeElement?.closest('input, textarea')?.scrollIntoView({ block: 'nearest' });
  addEventListener('resize', () => {
    // What scrolls with the content now has moved the field.
    if (innerHeight < height) afterNextRender({ read: show }, { injector });
    height = innerHeight;
  });
}
