import { Component, DestroyRef, ElementRef, effect, inject, input, signal } from '@angular/core';
import { IonIcon } from '@app/ui/icon';
import { addIcons } from '@app/providers/icons';
import cloudOfflineOutline from '@icons/cloud-offline-outline.svg';
import { announceToScreenReaders } from '@app/providers/announce';
import fileTrayOutline from '@icons/file-tray-outline.svg';

addIcons({ cloudOfflineOutline, fileTrayOutline });

/** Says that there is nothing to show. Add buttons such as "Try Again" as content. */
@Component({
  selector: 'app-empty-state',
  imports: [IonIcon],
  template: `
    <ion-icon [name]="icon()" aria-hidden="true" />
    <p>{{ text() }}</p>
    <ng-content />
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      align-items: center;
      padding: 40px 24px;
      text-align: center;
      color: var(--app-ink-soft);
    }
    ion-icon {
      font-size: 48px;
    }
  `,
})
export class EmptyStateComponent {
  readonly text = input.required<string>();
  readonly icon = input('file-tray-outline');

  constructor() {
    // Announces the text to screen readers once it is visible.
    const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
    const isVisible = signal(false);
    const resizeObserver = new ResizeObserver(() => isVisible.set(nativeElement.offsetHeight > 0));
    resizeObserver.observe(nativeElement);
    inject(DestroyRef).onDestroy(() => resizeObserver.disconnect());
    effect(() => isVisible() && announceToScreenReaders(this.text()));
  }
}
