import { Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { LocationService } from '@app/providers/location.service';
import { Point, pointOf } from '@app/providers/point';
import { AreaMapComponent } from '@app/ui/map/area-map.component';
import { CircleComponent } from '@app/ui/map/circle.component';
import { DotComponent } from '@app/ui/map/dot.component';
import { PinComponent } from '@app/ui/map/pin.component';
import { PageComponent } from '@app/ui/page/page.component';
import { WorkflowStage } from '@app/pages/daily-work/work.records';

/** Where a stage has to be done, how far its fence reaches, and where the user is. */
@Component({
  selector: 'app-workflow-show-location',
  imports: [AreaMapComponent, CircleComponent, DotComponent, PageComponent, PinComponent],
  template: `
    <app-page heading="Location">
      <app-area-map [of]="here()">
        @if (place(); as place) {
          <app-circle [at]="place" [radius]="data()?.fnce_rng_ct || 30" />
          <app-pin named text="Stage Location" [at]="place" />
        }
        @if (here(); as here) {
          <app-dot text="You are located here!" [at]="here" />
        }
      </app-area-map>
    </app-page>
  `,
})
export class WorkflowShowLocationPage implements OnInit {
  private readonly location = inject(LocationService);

  readonly data = input<WorkflowStage>();

  protected readonly place = computed(() => pointOf(this.data()));
  protected readonly here = signal<Point | undefined>(undefined);

  async ngOnInit() {
    const off = 'Please allow GPS to access your location';
    this.here.set(await this.location.getLocationCoordinates({ off, failed: '' }));
  }
}
