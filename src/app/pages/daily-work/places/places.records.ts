import type { FunctionCategory } from '@app/town/handed.records';
import type { WorkflowTask } from '../work.records';

/** A place as lists have it. */
export interface GeoCodedLocation {
  /** its key, and the id of its task */
  wflw_blck_spt_ky: number;
  wflw_id: number;
  /** name */
  fnce_nm: string;
  /** Active, Inactive or Escalated, perhaps with blanks around it */
  Status?: string;
  /** who works there */
  fst_nm?: string;
  /** since when it is known, as the server writes it */
  crtd_dt?: string;
  lat?: number;
  lng?: number;
}

export interface LocationGroup {
  details?: GeoCodedLocation[] | null;
}

/** The places that a list is opened for: all of a kind, or those that a day's report has counted. */
export interface PlacesOf extends FunctionCategory {
  report?: {
    svm_id: number;
    /** the day, `2026-12-24`, and its places as the report has found them */
    date: string;
    places: readonly LocationGroup[];
  };
}

/** What the screen of a place is opened with. */
export interface PlaceOf {
  place: GeoCodedLocation;
  /** kind of place: its name and its id */
  heading?: string;
  kind: FunctionCategory['fnce_ctgry_id'];
  /** the route that has listed it */
  listed?: string;
}

/** Ward and secretariat. */
export interface WardNames {
  wrd_nm?: string;
  svm_nm?: string;
}

/** What is known of a place. */
export interface LocationDetails extends WardNames {
  fnce_ctgry_nm?: string;
  /** name */
  fnce_nm?: string;
  /** who added it, and when */
  fst_nm?: string;
  i_ts?: string;
  /** their addresses, under either name */
  images?: { atch_url_tx?: string; atcht_url_tx?: string }[] | null;
}

/** A place's work on one day. */
export interface TaskDay {
  /** the day, `24-12-2026`, and its weekday */
  frmtd_dt: string;
  day_nm: string;
  tasks?: WorkflowTask[] | null;
  /** the route that has listed them */
  listed?: string;
}

/** What was reported from a place. */
export interface PreviousReport {
  date: string;
  /** by whom */
  fst_nm?: string;
  images?: { imge_dscrn_tx?: string }[] | null;
  /** comment */
  wflw_rn_nte_tx?: string;
}

/** The tasks of a kind, by whether someone does them. */
export interface CategoryTaskCount {
  fnce_ctgry_id: number;
  fnce_ctgry_nm: string;
  assigned?: number | null;
  unassigned?: number | null;
}

/** A task and who does it. It goes back to the server whole, also what isn't named here. */
export interface WorkflowAssignment extends WardNames {
  wflw_id?: number;
  /** name */
  wflw_nm: string;
  fnce_ctgry_nm?: string;
  schde_id?: number | string | null;
  schde_nm?: string;
  /** who does it: id, name, designation */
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

/** What a task is assigned on. */
export interface AssignmentOf {
  data: WorkflowAssignment;
  /** 1: someone does it already */
  edit_in: 0 | 1;
  /** the id of its kind */
  kind: number;
  /** whether it has other rows in the list, with other workers */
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

/** A day's work in one secretariat. */
export interface SvmTaskReport {
  svm_id: number;
  svm_nm: string;
  counts?: CategoryTaskStatus[] | null;
}

export interface CategoryTaskStatus extends FunctionCategory {
  /** places, tasks, and those that are done */
  tl_pt_ct: number;
  tl_tsk_ct: number;
  cmpltd_tsk_ct: number;
}
