import type { Mark } from '@app/providers/api-service/session.records';

/** One place's work on one day. It travels whole, also what isn't named here. */
export interface WorkflowTask {
  /** id and name; some lists call them `wfid` and `wfnm` */
  wflw_id?: number;
  wfid?: number;
  wflw_nm?: string;
  wfnm?: string;
  /** whether the day's run has begun, and whether it is complete */
  today_wrk_start_in?: Mark;
  today_wrk_end_in?: Mark;
  /** the day's run, once there is one */
  wflw_rn_id?: number | null;
  /** when it began: of a run that goes on, and of one that is over */
  act_srtr_ts?: string;
  srtr_ts?: string;
  end_ts?: string;
  /** address of the screen for this task, if it isn't done in stages */
  hndlr_txt?: string | null;
  /** 1: photos are taken inside the fence only */
  fnce_rng_in?: Mark;
  /** the fence around the place, in metres; each stage has its own */
  fnce_rng_ct?: number | null;
  lat?: number;
  lng?: number;
  /** how many photos are taken, of each stage if there are stages */
  mx_img_ct?: number;
  /** schedule */
  schde_nm?: string;
  /** In-Progress, Pending or Closed */
  Status?: string;
  tckt_sts_nm?: string;
  /** who does it */
  fst_nm?: string;
  /** isn't shown */
  hide?: boolean;
}

/** What a list shows tasks under: a kind of place, or a day. */
export interface TaskGroup {
  /** kind of place */
  fnce_ctgry_nm?: string | null;
  /** the day, `24-12-2026` */
  frmtd_dt?: string;
  /** the route that has listed them; none if they didn't come */
  listed?: string;
}

/** The tasks of one kind of place on one day. */
export interface CategoryRunGroup extends TaskGroup {
  /** all of them */
  details?: WorkflowTask[] | null;
  completed?: WorkflowTask[] | null;
  pending?: WorkflowTask[] | null;
  /** isn't shown */
  hide?: boolean;
}

/** What the screens on which a task is done are opened with. */
export interface RunOf {
  wf: WorkflowTask;
  /** the day, `24-12-2026` */
  date?: string;
  /** what the task was listed under */
  ctgry?: TaskGroup;
}

/** What the summary of a run is opened with. */
export interface RunDone {
  data: WorkflowTask;
  /** the day, `24-12-2026` */
  date?: string;
  ctgry?: TaskGroup;
}

/** A part of a run, done at a place of its own. It goes back to the server whole. */
export interface WorkflowStage {
  stge_id: number;
  /** its record in the run, once it was saved */
  wflw_rn_stge_id?: number | null;
  /** saved, though its record isn't known yet */
  stge_cmpltn?: boolean;
  /** name of the place */
  wflw_nm?: string;
  /** ward and secretariat */
  wrd_nm?: string;
  svm_nm?: string;
  /** the middle of its fence, and how far that reaches, in metres */
  lat?: number;
  lng?: number;
  fnce_rng_ct?: number | null;
  /** whether the number of its photos matters */
  img_cnt?: number;
  images?: StagePhoto[] | null;
  notes?: { wflw_rn_nte_tx?: string }[] | null;
  /** what stands in the box for a comment */
  comment?: string;
  /** 1: it isn't saved without these two times */
  strt_end_btn_in?: Mark;
  act_strt_ts?: string | null;
  act_end_ts?: string | null;
  /** 1 on the last stage: places may be added, if it has a date */
  nw_stge_in?: Mark;
  eff_dt?: string | null;
  /** 1: the run isn't complete without it */
  stge_rqrd_in?: Mark;
}

/** A stage's photo: stored ones have an id and an address, new ones the picture and where it was taken. */
export interface StagePhoto {
  imge_id: number | null;
  /** address */
  imge_dscrn_tx?: string;
  /** when it was taken */
  i_ts?: string;
  /** what was checked on it */
  wflw_img_lbl_nm?: string;
  /** a data URL */
  image?: string;
  lat?: number;
  long?: number;
}
