import { Signal, WritableSignal, computed, inject } from '@angular/core';
import { RecordOwner, CurrentSecretariat } from '@app/providers/api-service/svm-in-use';
import { rememberedChoice, openedRecord } from '@app/providers/screens/screens';
import { Area } from '@app/town/area-figures/area.records';

/**
 * Returns the secretariat that a screen's records belong to. If none is in use, the user chooses one with
 * `<app-svm-choice [(place)]="here.place" />`. Pass `owner` on to the next screen.
 */
export function ownerHere(): { place: WritableSignal<Area>; owner: Signal<RecordOwner> } {
  const { id, owner } = inject(CurrentSecretariat);
  const openedWith = openedRecord<{ owner?: RecordOwner }>();
  const place = rememberedChoice<Area>(() => ({}));
  return {
    place,
    owner: computed(() => {
      if (id()) return owner();
      const { ulb_id, svm_id } = place();
      return openedWith()?.owner ?? { ...owner(), svm_id, ...(ulb_id && { ulb_id: Number(ulb_id) }) };
    }),
  };
}
