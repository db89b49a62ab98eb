import { Signal, WritableSignal, computed, inject } from '@angular/core';
import { Owner, SvmInUse } from '@app/providers/api-service/svm-in-use';
import { chosenHere, opened } from '@app/providers/screens/screens';
import { Area } from '@app/town/area-figures/area.records';

/**
 * Returns the secretariat that a screen's records belong to. If none is in use, the user chooses one with
 * `<app-svm-choice [(place)]="here.place" />`. Pass `owner` on to the next screen.
 */
export function ownerHere(): { place: WritableSignal<Area>; owner: Signal<Owner> } {
  const { id, owner } = inject(SvmInUse);
  const openedWith = opened<{ owner?: Owner }>();
  const place = chosenHere<Area>(() => ({}));
  return {
    place,
    owner: computed(() => {
      if (id()) return owner();
      const { ulb_id, svm_id } = place();
      return openedWith()?.owner ?? { ...owner(), svm_id, ...(ulb_id && { ulb_id: Number(ulb_id) }) };
    }),
  };
}
