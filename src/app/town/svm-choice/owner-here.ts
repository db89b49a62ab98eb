import { Signal, WritableSignal, computed, inject } from '@angular/core';
import { Owner, SvmInUse } from '@app/providers/api-service/svm-in-use';
import { chosenHere, opened } from '@app/providers/screens/screens';
import { Area } from '@app/town/area-figures/area.records';

/**
 * Whose records a screen shows: those of the secretariat in use. Who has none, as a state's officer, chooses a place
 * there, with `<app-svm-choice [(place)]="here.place" />`, and the next screen is opened with this `owner`.
 */
export function ownerHere(): { place: WritableSignal<Area>; owner: Signal<Owner> } {
  const { id, owner } = inject(SvmInUse);
  const given = opened<{ owner?: Owner }>();
  const place = chosenHere<Area>(() => ({}));
  return {
    place,
    owner: computed(() => {
      if (id()) return owner();
      const { ulb_id, svm_id } = place();
      return given()?.owner ?? { ...owner(), svm_id, ...(ulb_id && { ulb_id: Number(ulb_id) }) };
    }),
  };
}
