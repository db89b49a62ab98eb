import { Component, computed } from '@angular/core';
import { opened } from '@app/providers/screens';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { plantForm } from './plant-forms';
import { PlantDetails } from './plants.records';

/** Adds a plant, or changes the one that it was opened with. */
@Component({
  selector: 'app-add-processing-plant',
  imports: [RecordFormComponent],
  template: '<app-record-form [of]="form()" [back]="back()" />',
})
export class AddProcessingPlantComponent {
  private readonly plant = opened<PlantDetails>();

  protected readonly form = computed(() => plantForm(this.plant()));
  protected readonly back = computed(() =>
    this.plant() ? '/wastemanagment/plant-home' : '/wastemanagment/state-home',
  );
}
