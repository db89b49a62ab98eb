import { Injector, afterEveryRender, afterNextRender, inject } from '@angular/core';

/**
 * The element that has the focus. Within a component of the UI kit this is the inner element, because the component
 * itself can't be focused.
 */
export function focused() {
  const { activeElement } = document;
  return (activeElement?.shadowRoot?.activeElement ?? activeElement) as HTMLElement | null;
}

/**
 * Whether no element has the focus, as after the focused one was removed. A screen reader then starts at the top again.
 */
export const isFocusLost = () => !document.activeElement || document.activeElement === document.body;

/** Moves the focus to the heading of a screen, unless another element has the focus. */
export function focusHeading(screen?: Element | null) {
  if (!isFocusLost()) return;
  const heading = screen?.querySelector<HTMLElement>('h1, h2');
  heading?.setAttribute('tabindex', '-1');
  heading?.focus({ preventScroll: true });
}

/** Moves the focus to the screen's heading if the focused element is removed, such as the button of a deleted row. */
export function keepFocus() {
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
      // Wait a moment: if a modal has closed, the UI kit first moves the focus back to the button that opened it.
      setTimeout(() => focusHeading(screen));
    },
  });
}

/** Scrolls the focused field back into view when the phone's keyboard opens and shrinks the viewport. */
export function keepFieldInSight() {
  const injector = inject(Injector);
  let height = innerHeight;
  const show = () => document.activeElement?.closest('input, textarea')?.scrollIntoView({ block: 'nearest' });
  addEventListener('resize', () => {
    // Wait for the next rendering: the keyboard leaves little room, so the layout may change and move the field.
    if (innerHeight < height) afterNextRender({ read: show }, { injector });
    height = innerHeight;
  });
}
