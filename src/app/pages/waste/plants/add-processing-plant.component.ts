import { Component, computed, inject } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { route } from '@app/providers/api-service/route';
import { opened } from '@app/providers/screens/screens';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { plantForm } from './plant-forms';
import { PlantDetails } from './plants.records';

/** Adds a plant, or changes the one that it was opened with. */
@Component({
  selector: 'app-add-processing-plant',
  imports: [RecordFormComponent],
  template: '<app-record-form [form]="form()" [back]="back()" />',
})
export class AddProcessingPlantComponent {
  private readonly ask = inject(Ask);
  private readonly plant = opened<'/wastemanagment/addnewplant'>();

  protected readonly form = computed(() => plantForm(this.plant(), (plant) => this.read(plant)));
  protected readonly back = computed(() =>
    this.plant() ? '/wastemanagment/plant-home' : '/wastemanagment/state-home',
  );

  private async read({ plnt_id }: PlantDetails) {
    const rte = route`admin/app//wasteprocessing/plant-details/${plnt_id}`;
    const plants = await this.ask.list<PlantDetails>(rte, { quiet: true });
    return plants && (plants.at(0) ?? null);
  }
}
