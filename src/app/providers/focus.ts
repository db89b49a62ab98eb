import { Injector, afterEveryRender, afterNextRender, inject } from '@angular/core';

/** Returns the focused element, even inside a component of the UI kit. */
export function focusedElement() {
  const { activeElement } = document;
  return (activeElement?.shadowRoot?.activeElement ?? activeElement) as HTMLElement | null;
}

/** If no element has the focus, screen readers start at the top of the page again. */
export const isFocusLost = () => !document.activeElement || document.activeElement === document.body;

export function focusHeading(screen?: Element | null) {
  if (!isFocusLost()) return;
  const heading = screen?.querySelector<HTMLElement>('h1, h2');
  heading?.setAttribute('tabindex', '-1');
  heading?.focus({ preventScroll: true });
}

/** Focuses the screen's heading when the focused element is removed, such as a deleted row's button. */
export function focusHeadingAfterRemovals() {
  let lastFocused: Element | undefined;
  let screen: Element | null = null;
  document.addEventListener('focusin', ({ target }) => {
    lastFocused = target as Element;
    screen = lastFocused.closest('.ion-page');
  });
  afterEveryRender({
    read: () => {
      if (!lastFocused || lastFocused.isConnected) return;
      lastFocused = undefined;
      // Wait: after a modal has closed, the UI kit focuses the button that opened it.
      setTimeout(() => focusHeading(screen));
    },
  });
}

/** Scrolls the focused field back into view when the phone's keyboard opens. */
export function keepFocusedFieldVisible() {
  const injector = inject(Injector);
  let height = innerHeight;
  const show = () => document.activeElement?.closest('input, textarea')?.scrollIntoView({ block: 'nearest' });
  addEventListener('resize', () => {
    // The keyboard makes the window smaller. Scroll once the layout has adapted.
    if (innerHeight < height) afterNextRender({ read: show }, { injector });
    height = innerHeight;
  });
}
