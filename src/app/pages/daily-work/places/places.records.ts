import type { PlaceCategory } from '@app/town/screen-params.records';
import type { WorkflowTask } from '../work.records';

/** A place of work in a list. */
export interface GeoCodedLocation {
  /** id of the place */
  wflw_blck_spt_ky: number;
  /** id of the task at this place */
  wflw_id: number;
  /** name of the place */
  fnce_nm: string;
  /** Active, Inactive or Escalated; may have spaces around it */
  Status?: string;
  /** name of the assigned employee */
  fst_nm?: string;
  crtd_dt?: string;
  lat?: number;
  lng?: number;
}

export interface LocationGroup {
  details?: GeoCodedLocation[] | null;
}

/** The record passed to the screen that lists places. `report`: only if the daily report opens it. */
export interface PlaceListParams extends PlaceCategory {
  report?: {
    svm_id: number;
    /** day, such as `2026-12-24` */
    date: string;
    places: readonly LocationGroup[];
  };
}

/** The record passed to the screen of a place. */
export interface PlaceParams {
  place: GeoCodedLocation;
  /** name of the kind of place */
  heading?: string;
  /** id of the kind of place */
  kind: PlaceCategory['fnce_ctgry_id'];
  /** route of the list that contains this place */
  listRoute?: string;
}

export interface WardNames {
  wrd_nm?: string;
  svm_nm?: string;
}

export interface LocationDetails extends WardNames {
  fnce_ctgry_nm?: string;
  /** name of the place */
  fnce_nm?: string;
  /** who added the place */
  fst_nm?: string;
  /** when the place was added */
  i_ts?: string;
  /** the server uses two names for a photo's address */
  images?: { atch_url_tx?: string; atcht_url_tx?: string }[] | null;
}

/** The tasks of one place on one day. */
export interface TaskDay {
  /** date, such as `24-12-2026` */
  frmtd_dt: string;
  day_nm: string;
  tasks?: WorkflowTask[] | null;
  /** route that the tasks were loaded from */
  listRoute?: string;
}

/** An earlier report on the work at a place. */
export interface PreviousReport {
  date: string;
  /** name of the employee who sent the report */
  fst_nm?: string;
  images?: { imge_dscrn_tx?: string }[] | null;
  /** comment */
  wflw_rn_nte_tx?: string;
}

export interface CategoryTaskCount {
  fnce_ctgry_id: number;
  fnce_ctgry_nm: string;
  assigned?: number | null;
  unassigned?: number | null;
}

/** A task with its employee and schedule. The app sends back all fields, even those not declared here. */
export interface WorkflowAssignment extends WardNames {
  wflw_id?: number;
  /** name of the task */
  wflw_nm: string;
  fnce_ctgry_nm?: string;
  schde_id?: number | string | null;
  schde_nm?: string;
  usr_id?: number | string | null;
  asgnd_usr?: string;
  dsgns_nm?: string;
  /** who added the task */
  crtd_usr?: string;
}

export interface TaskAssignments {
  Assigned?: WorkflowAssignment[] | null;
  Unassigned?: WorkflowAssignment[] | null;
}

/** The record passed to the screen for assigning a task. */
export interface AssignmentParams {
  data: WorkflowAssignment;
  /** 1 if the task is assigned */
  edit_in: 0 | 1;
  /** id of the kind of place */
  kind: number;
  /** whether the list has several rows for this task */
  isOneOfSeveral?: boolean;
}

export interface Schedule {
  schde_id: number;
  schde_nm: string;
}

export interface Employee {
  usr_id: number;
  name: string;
}

/** A secretariat's work on one day, counted by kind of place. */
export interface SvmTaskReport {
  svm_id: number;
  svm_nm: string;
  counts?: CategoryTaskStatus[] | null;
}

export interface CategoryTaskStatus extends PlaceCategory {
  /** number of places */
  tl_pt_ct: number;
  /** number of tasks */
  tl_tsk_ct: number;
  cmpltd_tsk_ct: number;
}
