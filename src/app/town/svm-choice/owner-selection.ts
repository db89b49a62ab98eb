import { Signal, WritableSignal, computed, inject } from '@angular/core';
import { RecordOwner, CurrentSecretariat } from '@app/providers/api-service/current-secretariat';
import { rememberedChoice, openedRecord } from '@app/providers/screens/screens';
import { Area } from '@app/town/area-figures/area.records';

/**
 * Returns the secretariat that a screen's records belong to. If none is in use, the user chooses one with
 * `<app-svm-choice [(area)]="ownerSelection.area" />`. Pass `owner` on to the next screen.
 */
export function ownerSelection(): { area: WritableSignal<Area>; owner: Signal<RecordOwner> } {
  const { id, recordOwner } = inject(CurrentSecretariat);
  const openedWith = openedRecord<{ owner?: RecordOwner }>();
  const area = rememberedChoice<Area>(() => ({}));
  return {
    area,
    owner: computed(() => {
      if (id()) return recordOwner();
      const { ulb_id, svm_id } = area();
      return openedWith()?.owner ?? { ...recordOwner(), svm_id, ...(ulb_id && { ulb_id: Number(ulb_id) }) };
    }),
  };
}
