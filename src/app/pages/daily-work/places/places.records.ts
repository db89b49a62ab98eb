import type { FunctionCategory } from '@app/town/handed.records';
import type { WorkflowTask } from '../work.records';

/** A place of work in a list. */
export interface GeoCodedLocation {
  /** ids of the place and its task */
  wflw_blck_spt_ky: number;
  wflw_id: number;
  /** name of the place */
  fnce_nm: string;
  /** Active, Inactive or Escalated; may have spaces around it */
  Status?: string;
  /** name of the assigned employee */
  fst_nm?: string;
  /** date of creation */
  crtd_dt?: string;
  lat?: number;
  lng?: number;
}

export interface LocationGroup {
  details?: GeoCodedLocation[] | null;
}

/** The record passed to the screen that lists places. `report`: only if the daily report opens it. */
export interface PlacesOf extends FunctionCategory {
  report?: {
    svm_id: number;
    /** day, such as `2026-12-24` */
    date: string;
    /** the places that the report has loaded; shown until the list is loaded */
    places: readonly LocationGroup[];
  };
}

/** The record passed to the screen of a place. */
export interface PlaceOf {
  place: GeoCodedLocation;
  /** kind of place: name and id */
  heading?: string;
  kind: FunctionCategory['fnce_ctgry_id'];
  /** route of the list that contains this place */
  listed?: string;
}

export interface WardNames {
  wrd_nm?: string;
  svm_nm?: string;
}

export interface LocationDetails extends WardNames {
  fnce_ctgry_nm?: string;
  /** name of the place */
  fnce_nm?: string;
  /** who added the place, and when */
  fst_nm?: string;
  i_ts?: string;
  /** photos, with their address under either key */
  images?: { atch_url_tx?: string; atcht_url_tx?: string }[] | null;
}

/** The tasks of one place on one day. */
export interface TaskDay {
  /** date as `24-12-2026`, and the weekday */
  frmtd_dt: string;
  day_nm: string;
  tasks?: WorkflowTask[] | null;
  /** route that the tasks were loaded from */
  listed?: string;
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
  /** employee: id, name and designation */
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
export interface AssignmentOf {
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

export interface CategoryTaskStatus extends FunctionCategory {
  /** number of places, tasks and completed tasks */
  tl_pt_ct: number;
  tl_tsk_ct: number;
  cmpltd_tsk_ct: number;
}
