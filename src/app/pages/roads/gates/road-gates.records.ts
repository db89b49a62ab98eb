import { sameId } from '@app/providers/same';

/** The route that lists the gates of a road. */
export const GATES = 'wrkMnt/dashboard/crntrddta';

/** A road of the secretariat, with the numbers of its gates and assessments. */
export interface RoadGateSummary {
  /** the row's number in the server's list */
  sno?: number;
  rd_id: number;
  rd_nm: string;
  svm_id: number;
  svm_nm: string;
  countgates?: number;
  countasmnts?: number;
}

/** A gate of a road. Its name is "Gate-" with a number. */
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

/** Whether two rows of a road are the same gate. If one of them has no id, compares their names. */
export const isSameGate = (
  a: Pick<RoadGate, 'gate_id' | 'gate_nm'>,
  b: Pick<RoadGate, 'gate_id' | 'gate_nm'>,
) => (a.gate_id && b.gate_id ? sameId(a.gate_id, b.gate_id) : a.gate_nm === b.gate_nm);

/** A property assessment of a gate. Rows without an id are no assessments, and aren't shown. */
export interface GateAssessment {
  asmnt_id?: number | null;
  asmnt_nu?: string | number;
  gate_id: number;
  rd_id: number;
  rd_nm: string;
  svm_nm: string;
}

/** An assessment on the gate's road that can be added to the gate. */
export interface RoadAssessmentOption {
  asmnt_id: number;
  asmnt_nu: string | number;
}
