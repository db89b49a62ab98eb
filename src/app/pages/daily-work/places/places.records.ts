import type { FunctionCategory } from '@app/town/handed.records';
import type { WorkflowTask } from '../work.records';

/** A place of work, as a row in a list. */
export interface GeoCodedLocation {
  /** id of the place, and id of its task */
  wflw_blck_spt_ky: number;
  wflw_id: number;
  /** name of the place */
  fnce_nm: string;
  /** state: Active, Inactive or Escalated, sometimes with spaces around it */
  Status?: string;
  /** name of the employee who works there */
  fst_nm?: string;
  /** when the place was created, as a text for the user */
  crtd_dt?: string;
  lat?: number;
  lng?: number;
}

export interface LocationGroup {
  details?: GeoCodedLocation[] | null;
}

/** The record that opens a list of places. `report`: set if the user has tapped a count in the daily report. */
export interface PlacesOf extends FunctionCategory {
  report?: {
    svm_id: number;
    /** the report's day as `2026-12-24` */
    date: string;
    /** the places that were counted. The screen shows them until it has loaded its list */
    places: readonly LocationGroup[];
  };
}

/** The record that opens the screen of a place. */
export interface PlaceOf {
  place: GeoCodedLocation;
  /** name and id of the kind of place */
  heading?: string;
  kind: FunctionCategory['fnce_ctgry_id'];
  /** route of the list that the place was opened from */
  listed?: string;
}

/** Names of a ward and of a secretariat in it. */
export interface WardNames {
  wrd_nm?: string;
  svm_nm?: string;
}

/** The details of a place of work. */
export interface LocationDetails extends WardNames {
  fnce_ctgry_nm?: string;
  /** name of the place */
  fnce_nm?: string;
  /** who added the place, and when */
  fst_nm?: string;
  i_ts?: string;
  /** photos; the server uses either key for their address */
  images?: { atch_url_tx?: string; atcht_url_tx?: string }[] | null;
}

/** The tasks of one place on one day. */
export interface TaskDay {
  /** date as `24-12-2026`, and the weekday */
  frmtd_dt: string;
  day_nm: string;
  tasks?: WorkflowTask[] | null;
  /** the server route that the tasks were loaded from */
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

/** How many tasks at places of one kind are assigned to an employee, and how many aren't. */
export interface CategoryTaskCount {
  fnce_ctgry_id: number;
  fnce_ctgry_nm: string;
  assigned?: number | null;
  unassigned?: number | null;
}

/** A task with its employee and schedule. Requests contain it with all fields, even those not listed here. */
export interface WorkflowAssignment extends WardNames {
  wflw_id?: number;
  /** name of the task */
  wflw_nm: string;
  fnce_ctgry_nm?: string;
  schde_id?: number | string | null;
  schde_nm?: string;
  /** the employee who does the task: id, name and designation */
  usr_id?: number | string | null;
  asgnd_usr?: string;
  dsgns_nm?: string;
  /** name of the user who added the task */
  crtd_usr?: string;
}

export interface TaskAssignments {
  Assigned?: WorkflowAssignment[] | null;
  Unassigned?: WorkflowAssignment[] | null;
}

/** The record that opens the screen where a task is assigned to an employee. */
export interface AssignmentOf {
  data: WorkflowAssignment;
  /** 1: the task is assigned to an employee already */
  edit_in: 0 | 1;
  /** id of the kind of place */
  kind: number;
  /** whether the list has several rows for this task, each with another employee or schedule */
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

/** The work in one secretariat on one day, counted by kind of place. */
export interface SvmTaskReport {
  svm_id: number;
  svm_nm: string;
  counts?: CategoryTaskStatus[] | null;
}

export interface CategoryTaskStatus extends FunctionCategory {
  /** number of places, of tasks, and of completed tasks */
  tl_pt_ct: number;
  tl_tsk_ct: number;
  cmpltd_tsk_ct: number;
}
