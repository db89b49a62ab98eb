import type { Flag } from '@app/providers/api-service/session.records';

/** A task: the work at one place on one day. The app sends back all fields, even those not declared here. */
export interface WorkflowTask {
  /** id of the task; some lists call it `wfid` */
  wflw_id?: number;
  wfid?: number;
  /** name of the task; some lists call it `wfnm` */
  wflw_nm?: string;
  wfnm?: string;
  today_wrk_start_in?: Flag;
  today_wrk_end_in?: Flag;
  /** id of the run, the server's record of the day's work */
  wflw_rn_id?: number | null;
  /** when the work began, if it isn't complete yet */
  act_srtr_ts?: string;
  /** when the work began, if it is complete */
  srtr_ts?: string;
  end_ts?: string;
  /** address of the task's own screen, if it has one */
  hndlr_txt?: string | null;
  /** 1: photos can only be taken close to the place of work */
  fnce_rng_in?: Flag;
  /** how far from the place photos are allowed, in metres */
  fnce_rng_ct?: number | null;
  lat?: number;
  lng?: number;
  /** number of photos to take, for each stage */
  mx_img_ct?: number;
  schde_nm?: string;
  /** status: In-Progress, Pending or Closed */
  Status?: string;
  tckt_sts_nm?: string;
  /** name of the assigned employee */
  fst_nm?: string;
  hide?: boolean;
}

/** The tasks of one kind of place, or of one day. */
export interface TaskGroup {
  /** name of the kind of place */
  fnce_ctgry_nm?: string | null;
  /** date as `24-12-2026` */
  frmtd_dt?: string;
  /** route that the tasks were loaded from; undefined if that failed */
  listRoute?: string;
  /** `listRoute` in drafts of earlier app versions */
  listed?: string;
}

/** The tasks of one kind of place on one day. */
export interface CategoryRunGroup extends TaskGroup {
  /** all tasks */
  details?: WorkflowTask[] | null;
  completed?: WorkflowTask[] | null;
  pending?: WorkflowTask[] | null;
  hide?: boolean;
}

/** The record passed to the screen for entering work. */
export interface TaskParams {
  wf: WorkflowTask;
  /** date as `24-12-2026` */
  date?: string;
  ctgry?: TaskGroup;
}

/** The record passed to the screen that sums up a completed task. */
export interface CompletedTaskParams {
  data: WorkflowTask;
  /** date as `24-12-2026` */
  date?: string;
  ctgry?: TaskGroup;
}

/** A stage of a task. A save must contain all fields that the server has sent. */
export interface WorkflowStage {
  stge_id: number;
  /** missing until the stage is saved */
  wflw_rn_stge_id?: number | null;
  /** true right after a save, until the stages are reloaded */
  stge_cmpltn?: boolean;
  /** name of the place */
  wflw_nm?: string;
  wrd_nm?: string;
  svm_nm?: string;
  lat?: number;
  lng?: number;
  /** how far from the place photos are allowed, in metres */
  fnce_rng_ct?: number | null;
  /** 0: don't show how many photos the stage has */
  img_cnt?: number;
  images?: StagePhoto[] | null;
  notes?: { wflw_rn_nte_tx?: string }[] | null;
  /** the comment to save; earlier ones are in `notes` */
  comment?: string;
  /** 1: the stage needs a start and an end time */
  strt_end_btn_in?: Flag;
  act_strt_ts?: string | null;
  act_end_ts?: string | null;
  /** 1: users can add places to the task, if `eff_dt` isn't empty */
  nw_stge_in?: Flag;
  eff_dt?: string | null;
  /** 1: the task can't be completed without this stage */
  stge_rqrd_in?: Flag;
}

export interface StagePhoto {
  imge_id: number | null;
  /** address of a stored photo */
  imge_dscrn_tx?: string;
  /** when the photo was taken */
  i_ts?: string;
  /** label, such as "Photo checked" */
  wflw_img_lbl_nm?: string;
  /** a new photo, as a data URL */
  image?: string;
  lat?: number;
  long?: number;
}
