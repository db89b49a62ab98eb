import { Component, input, output } from '@angular/core';
import { IonIcon } from '@app/ui/icon';
import { addIcons } from '@app/providers/icons';
import chevronForward from '@icons/chevron-forward.svg';
import { Loadable } from '@app/providers/loadable';
import { LoadNoteComponent } from '../load-state/load-note.component';

addIcons({ chevronForward });

/** A card with figures. A tap on its title opens the details; with the attribute `whole`, a tap anywhere does. */
@Component({
  selector: 'app-card-part',
  imports: [IonIcon, LoadNoteComponent],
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
    @let state = loadable()?.state();
    @if (!loadable()?.isEmpty() || state === 'loading' || (state === 'ready' && !empty())) {
      <ng-content />
    } @else if (state === 'ready') {
      <p>{{ empty() }}</p>
    }
    @if (loadable(); as from) {
      <div><app-load-note [errorText]="errorText()" [loadable]="from" /></div>
    }
  `,
  styleUrl: './card-part.component.css',
})
export class CardPartComponent {
  readonly heading = input.required<string>();
  readonly icon = input<string>();
  readonly note = input<string>();
  readonly loadable = input<Loadable<unknown>>();
  /** Shown instead of the figures if there is no data. */
  readonly empty = input<string>();
  readonly errorText = input('Could not be loaded');
  readonly opened = output();
}
