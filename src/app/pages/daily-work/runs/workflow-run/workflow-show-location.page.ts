import { Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { LocationService } from '@app/providers/position/location.service';
import { Point, pointOf } from '@app/providers/position/point';
import { WorkflowStage } from '@app/pages/daily-work/work.records';
import { BLOCKS } from '@app/ui/blocks';

/** A map with the location of a stage, the fence around it, and the user's location. */
@Component({
  selector: 'app-workflow-show-location',
  imports: [BLOCKS],
  template: `
    <app-page heading="Location">
      <app-area-map [subject]="here()">
        @if (place(); as place) {
          <app-circle [at]="place" [radius]="data()?.fnce_rng_ct || 30" />
          <app-pin opened text="Your Stage Location!" [picture]="stage" [at]="place" />
        }
        @if (here(); as here) {
          <app-pin opened text="You are located here!" [picture]="user" [at]="here" />
        }
      </app-area-map>
      <ion-footer>
        <span><img alt="" [src]="user" /> Currrent Location</span>
        <span><img alt="" [src]="stage" /> Stage Location</span>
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
  private readonly location = inject(LocationService);

  readonly data = input<WorkflowStage>();

  protected readonly user = 'assets/img/maploc.png';
  protected readonly stage = 'assets/img/stage_pin.svg';
  protected readonly place = computed(() => pointOf(this.data()));
  protected readonly here = signal<Point | undefined>(undefined);

  async ngOnInit() {
    const off = 'Please allow GPS to access your location';
    this.here.set(await this.location.getLocationCoordinates({ off, failed: '' }));
  }
}
