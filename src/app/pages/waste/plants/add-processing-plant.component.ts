import { Component, computed, inject } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { route } from '@app/providers/api-service/route';
import { opened } from '@app/providers/screens/screens';
import { OpenForm, Renewed } from '@app/town/record-form/record-form';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { changedPlant, newPlant } from './plant-forms';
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

  protected readonly form = computed((): OpenForm => {
    const plant = this.plant();
    return plant?.plnt_id ? { ...changedPlant(plant), anew: () => this.anew(plant) } : newPlant;
  });
  protected readonly back = computed(() =>
    this.plant() ? '/wastemanagment/plant-home' : '/wastemanagment/state-home',
  );

  private async anew({ plnt_id }: PlantDetails): Promise<Renewed | null | undefined> {
    const rte = route`admin/app//wasteprocessing/plant-details/${plnt_id}`;
    const plants = await this.ask.list<PlantDetails>(rte, { quiet: true });
    const plant = plants?.at(0);
    return plants && (plant ? { ...changedPlant(plant), over: undefined } : null);
  }
}
