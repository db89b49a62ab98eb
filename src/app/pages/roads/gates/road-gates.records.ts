import { sameId } from '@app/providers/compare';

/** Route that lists a road's gates. */
export const GATES_ROUTE = 'wrkMnt/dashboard/crntrddta';

export interface RoadGateSummary {
  /** row number in the server's list */
  sno?: number;
  rd_id: number;
  rd_nm: string;
  svm_id: number;
  svm_nm: string;
  countgates?: number;
  countasmnts?: number;
}

/** A gate of a road, named "Gate-" with a number. */
export interface RoadGate {
  gate_id?: number;
  gate_nm: string;
  /** number of property assessments at the gate */
  asmntcnt?: number;
  rd_id: number;
  rd_nm: string;
  svm_id: number;
  svm_nm: string;
}

export const isSameGate = (
  a: Pick<RoadGate, 'gate_id' | 'gate_nm'>,
  b: Pick<RoadGate, 'gate_id' | 'gate_nm'>,
) => (a.gate_id && b.gate_id ? sameId(a.gate_id, b.gate_id) : a.gate_nm === b.gate_nm);

/** A property assessment of a gate. Rows without an id aren't shown. */
export interface GateAssessment {
  asmnt_id?: number | null;
  asmnt_nu?: string | number;
  gate_id: number;
  rd_id: number;
  rd_nm: string;
  svm_nm: string;
}

/** An assessment that can be added to the gate. */
export interface RoadAssessmentOption {
  asmnt_id: number;
  asmnt_nu: string | number;
}
