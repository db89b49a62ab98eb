import { sameId } from '@app/providers/same';

/** The route that lists the gates of a road. */
export const GATES = 'wrkMnt/dashboard/crntrddta';

/** A road of the secretariat, and what belongs to it. */
export interface RoadGateSummary {
  /** its place in the server's list */
  sno?: number;
  rd_id: number;
  rd_nm: string;
  svm_id: number;
  svm_nm: string;
  countgates?: number;
  countasmnts?: number;
}

/** A gate of a road, named "Gate-" and its number. */
export interface RoadGate {
  gate_id?: number;
  gate_nm: string;
  /** property assessments that belong to it */
  asmntcnt?: number;
  rd_id: number;
  rd_nm: string;
  svm_id: number;
  svm_nm: string;
}

/** Whether both are the same gate of a road: where one lacks its id, its name tells. */
export const isSameGate = (
  a: Pick<RoadGate, 'gate_id' | 'gate_nm'>,
  b: Pick<RoadGate, 'gate_id' | 'gate_nm'>,
) => (a.gate_id && b.gate_id ? sameId(a.gate_id, b.gate_id) : a.gate_nm === b.gate_nm);

/** A property assessment of a gate; a row without an id is none. */
export interface GateAssessment {
  asmnt_id?: number | null;
  /** number */
  asmnt_nu?: string | number;
  gate_id: number;
  rd_id: number;
  rd_nm: string;
  svm_nm: string;
}

/** An assessment on the gate's road that can be given to it. */
export interface RoadAssessmentOption {
  asmnt_id: number;
  asmnt_nu: string | number;
}
