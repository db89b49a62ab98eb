import { Signal, WritableSignal, computed, inject } from '@angular/core';
import { Owner, SvmInUse } from '@app/providers/api-service/svm-in-use';
import { chosenHere } from '@app/providers/screens';
import { Area } from '@app/town/area-figures/area.records';

/**
 * Whose records a screen shows: those of the secretariat in use. Who has none, as a state's officer, chooses a place
 * there, with `<app-svm-choice [(place)]="here.place" />`.
 */
export function ownerHere(): { place: WritableSignal<Area>; owner: Signal<Owner> } {
  const { id, owner } = inject(SvmInUse);
  const place = chosenHere<Area>(() => ({}));
  return {
    place,
    owner: computed(() => {
      const { ulb_id, svm_id } = place();
      return id() ? owner() : { ...owner(), svm_id, ...(ulb_id && { ulb_id: Number(ulb_id) }) };
    }),
  };
}
