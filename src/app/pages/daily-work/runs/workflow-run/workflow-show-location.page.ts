import { Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { LocationService } from '@app/providers/position/location.service';
import { Point, pointOf } from '@app/providers/position/point';
import { WorkflowStage } from '@app/pages/daily-work/work.records';
import { UI_COMPONENTS } from '@app/ui/ui-components';

/** A map with the location of a stage, the fence around it, and the user's location. */
@Component({
  selector: 'app-workflow-show-location',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="Location">
      <app-area-map [subject]="userPoint()">
        @if (stagePoint(); as point) {
          <app-circle [point]="point" [radius]="data()?.fnce_rng_ct || 30" />
          <app-pin opensPopupAtOnce text="Your Stage Location!" [picture]="stagePicture" [point]="point" />
        }
        @if (userPoint(); as point) {
          <app-pin opensPopupAtOnce text="You are located here!" [picture]="userPicture" [point]="point" />
        }
      </app-area-map>
      <ion-footer>
        <span><img alt="" [src]="userPicture" /> Currrent Location</span>
        <span><img alt="" [src]="stagePicture" /> Stage Location</span>
      </ion-footer>
    </app-page>
  `,
  styles: `
    span {
      display: flex;
      flex: 1 1 calc(7rem * var(--app-zoom));
      align-items: center;
      justify-content: center;
      gap: 4px;
      font-weight: 700;
    }
    img {
      width: 32px;
      height: 32px;
      object-fit: contain;
    }
  `,
})
export class WorkflowShowLocationPage implements OnInit {
  private readonly locationService = inject(LocationService);

  readonly data = input<WorkflowStage>();

  protected readonly userPicture = 'assets/img/maploc.png';
  protected readonly stagePicture = 'assets/img/stage_pin.svg';
  protected readonly stagePoint = computed(() => pointOf(this.data()));
  protected readonly userPoint = signal<Point | undefined>(undefined);

  async ngOnInit() {
    const offText = 'Please allow GPS to access your location';
    this.userPoint.set(await this.locationService.getLocationCoordinates({ offText, failedText: '' }));
  }
}
