import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@app/ui/icon';
import { addIcons } from '@app/providers/icons';
import chevronForward from '@icons/chevron-forward.svg';
import cloudOfflineOutline from '@icons/cloud-offline-outline.svg';
import { Loaded, tells } from '@app/providers/loaded';

addIcons({ chevronForward, cloudOfflineOutline });

/**
 * A card, or a part of one: figures, and a title that leads to the work behind them, also while they load
 * or when they didn't come. `whole` lets everything in it lead there that is no button of its own.
 */
@Component({
  selector: 'app-card-part',
  imports: [IonButton, IonIcon],
  template: `
    <header>
      <h2>
        <button type="button" (click)="opened.emit()">
          <ng-content select="img" />
          @if (icon(); as icon) {
            <ion-icon [name]="icon" aria-hidden="true" />
          }
          <span>
            {{ heading() }}
            @if (note()) {
              <small>{{ note() }}</small>
            }
          </span>
          <ion-icon name="chevron-forward" aria-hidden="true" />
        </button>
      </h2>
      <ng-content select="[end]" />
    </header>
    @let state = loaded()?.state();
    @if (!loaded()?.isEmpty() || state === 'loading' || (state === 'ready' && !empty())) {
      <ng-content />
    } @else if (state === 'ready') {
      <p>{{ empty() }}</p>
    }
    @if (state === 'failed') {
      <p class="failed" [class.long]="failed().length > 40">
        <ion-icon name="cloud-offline-outline" aria-hidden="true" />
        <span>{{ failed() }}</span>
        <ion-button fill="clear" (click)="loaded()!.again?.()">Try Again</ion-button>
      </p>
    }
  `,
  styleUrl: './card-part.component.css',
})
export class CardPartComponent {
  readonly heading = input.required<string>();
  readonly icon = input<string>();
  /** What the title says beside the heading. */
  readonly note = input<string>();
  /** What the figures are made of. */
  readonly loaded = input<Loaded<unknown>>();
  /** Said when there is nothing; without it the figures stand, made of nothing. */
  readonly empty = input<string>();
  readonly failed = input('Could not be loaded');
  readonly opened = output();

  constructor() {
    tells(this.loaded);
  }
}
