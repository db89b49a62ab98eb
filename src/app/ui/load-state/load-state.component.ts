import { Component, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Loadable } from '@app/providers/loadable';
import { EmptyStateComponent } from '../empty-state/empty-state.component';
import { LoadNoteComponent } from './load-note.component';

/**
 * Shows its content once the data has loaded, or else:
 * - while loading: grey placeholder rows
 * - after an error: the reason and a button to retry
 * - if the data is empty: the text `empty`, and content with the attribute `ifEmpty`
 * - if a search finds nothing: the text `noMatchesText`, and content with the attribute `ifNone`
 */
@Component({
  selector: 'app-load-state',
  imports: [EmptyStateComponent, IonButton, LoadNoteComponent],
  template: `
    <app-load-note errorText="" [loadable]="loadable()" />
    @if (!loadable().isEmpty()) {
      <ng-content />
      @if (visibleRows()?.length === 0) {
        <app-empty-state [text]="noMatchesText()"><ng-content select="[ifNone]" /></app-empty-state>
      }
    } @else if (loadable().isLoading()) {
      <div class="rows" aria-busy="true" aria-label="Loading">
        @for (row of [1, 2, 3, 4]; track row) {
          <div></div>
        }
      </div>
    } @else if (loadable().state() === 'failed') {
      @let why = loadable().error() || errorText();
      <app-empty-state icon="cloud-offline-outline" [text]="errorHeading() || why">
        @if (errorHeading()) {
          <p>{{ why }}</p>
        }
        <ion-button (click)="loadable().reload?.()">{{ retryLabel() }}</ion-button>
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
  readonly loadable = input.required<Loadable<unknown>>();
  readonly empty = input('Nothing found');
  /** The rows that match the current search or filter. */
  readonly visibleRows = input<readonly unknown[]>();
  readonly noMatchesText = input('Nothing found');
  readonly errorText = input('This could not be loaded.');
  /** A title above the error message. */
  readonly errorHeading = input<string>();
  readonly retryLabel = input('Try Again');
}
