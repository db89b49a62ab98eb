import { Signal, computed, inject } from '@angular/core';
import { sameId } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { SurveyRoad } from './potholes.records';

/** Returns a function that names a road's secretariat, or undefined if all roads are in the same one. */
export function createSecretariatNameLookup(roads: Signal<readonly SurveyRoad[]>) {
  const secretariats = inject(Session).svmData;
  const hasSeveral = computed(() => new Set(roads().map(({ svm_id }) => svm_id)).size > 1);
  return ({ svm_id, svm_nm }: SurveyRoad): string | undefined => {
    if (!hasSeveral()) return undefined;
    return (
      svm_nm ?? secretariats()?.find((it) => sameId(it.svm_id, svm_id))?.svm_nm ?? `Secretariat ${svm_id}`
    );
  };
}
