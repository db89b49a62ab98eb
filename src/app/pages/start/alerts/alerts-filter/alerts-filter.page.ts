import { Component, input, linkedSignal } from '@angular/core';
import { UI_COMPONENTS } from '@app/ui/ui-components';

@Component({
  selector: 'page-alerts-filter',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="Settings" closeLabel="Done" [result]="tracks()">
      <ion-list lines="full">
        @for (track of allTracks; track track.name) {
          <ion-item>
            <ion-toggle [checked]="tracks().includes(track.name)" (ionChange)="toggleTrack(track.name)">
              <ion-label>
                {{ track.name }}
                @if (track.note) {
                  <p>{{ track.note }}</p>
                }
              </ion-label>
            </ion-toggle>
          </ion-item>
        }
      </ion-list>
      <ion-button class="app-next" fill="outline" expand="block" (click)="tracks.set([])">Reset</ion-button>
    </app-page>
  `,
})
export class AlertsFilterPage {
  readonly selectedTracks = input<string[]>([]);

  protected readonly allTracks = [
    { name: 'Grievances' },
    { name: 'Services' },
    { name: 'Bulk Garbage Collection' },
    { name: 'Door to door Collection', note: 'For Next 7 Days' },
  ];
  protected readonly tracks = linkedSignal(() => this.selectedTracks());

  protected toggleTrack(name: string) {
    this.tracks.update((tracks) =>
      tracks.includes(name) ? tracks.filter((track) => track !== name) : [...tracks, name],
    );
  }
}
