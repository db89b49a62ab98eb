import { Component, computed } from '@angular/core';
import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import { openedRecord } from '@app/providers/screens/screens';
import { SavableForm, RereadForm } from '@app/town/record-form/record-form';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { createPlantEditForm, NEW_PLANT_FORM } from './plant-forms';
import { plantRoute } from './own-plants.routes';
import { PlantDetails } from './plants.records';

/** The form to add a plant, or to change the one that the screen was opened with. */
@Component({
  selector: 'app-add-processing-plant',
  imports: [RecordFormComponent],
  template: '<app-record-form [form]="form()" [back]="back()" />',
})
export default class AddProcessingPlantComponent {
  private readonly plant = openedRecord<'/wastemanagment/addnewplant'>();

  protected readonly form = computed((): SavableForm => {
    const plant = this.plant();
    return plant?.plnt_id
      ? { ...createPlantEditForm(plant), reread: (reader) => this.rereadForm(reader, plant) }
      : NEW_PLANT_FORM;
  });
  protected readonly back = computed(() =>
    this.plant() ? '/wastemanagment/plant-home' : '/wastemanagment/state-home',
  );

  private async rereadForm(
    reader: FreshReader,
    openedPlant: PlantDetails,
  ): Promise<RereadForm | null | undefined> {
    const plants = await reader.list(plantRoute(openedPlant.plnt_id), { fallback: [openedPlant] });
    const plant = plants?.at(0);
    return plants && (plant ? { ...createPlantEditForm(plant), whyReadOnly: undefined } : null);
  }
}
