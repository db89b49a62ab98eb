import { Component, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Loaded } from '@app/providers/loaded';
import { EmptyStateComponent } from '../empty-state/empty-state.component';
import { LoadNoteComponent } from './load-note.component';

/**
 * What stands around a loaded value: the shape of a list while it comes, a way to try again when it
 * didn't, a text when there is nothing, else the content, and whether that couldn't be renewed. What is marked
 * `ifEmpty` stands below the text, what is marked `ifNone` below the one for a search without finds.
 */
@Component({
  selector: 'app-load-state',
  imports: [EmptyStateComponent, IonButton, LoadNoteComponent],
  template: `
    <app-load-note missing="" [loaded]="loaded()" />
    @if (!loaded().isEmpty()) {
      <ng-content />
      @if (shown()?.length === 0) {
        <app-empty-state [text]="none()"><ng-content select="[ifNone]" /></app-empty-state>
      }
    } @else if (loaded().isComing()) {
      <div class="rows" aria-busy="true" aria-label="Loading">
        @for (row of [1, 2, 3, 4]; track row) {
          <div></div>
        }
      </div>
    } @else if (loaded().state() === 'failed') {
      @let why = loaded().why() || failed();
      <app-empty-state icon="cloud-offline-outline" [text]="trouble() || why">
        @if (trouble()) {
          <p>{{ why }}</p>
        }
        <ion-button (click)="loaded().again?.()">{{ retry() }}</ion-button>
      </app-empty-state>
    } @else {
      <app-empty-state [text]="empty()"><ng-content select="[ifEmpty]" /></app-empty-state>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .rows {
      padding: 16px;
      animation: breathe 0.8s infinite alternate;
    }
    .rows div {
      height: 64px;
      margin: 4px 0 12px;
      border-radius: var(--app-radius);
      background: var(--ion-text-color);
      opacity: 0.1;
    }
    @keyframes breathe {
      to {
        opacity: 0.6;
      }
    }
  `,
})
export class LoadStateComponent {
  readonly loaded = input.required<Loaded<unknown>>();
  readonly empty = input('Nothing found');
  /** What a search or a segment has left of it, and what is said when that is nothing. */
  readonly shown = input<readonly unknown[]>();
  readonly none = input('Nothing found');
  readonly failed = input('This could not be loaded.');
  /** What stands above the reason, if anything does, and what the button says. */
  readonly trouble = input<string>();
  readonly retry = input('Try Again');
}
