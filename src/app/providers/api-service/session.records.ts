/** The format of all replies of the server. The requested data is in `data`. */
export interface ApiReply<T = unknown> {
  /** 200 if the server has accepted the request, any other number if it has refused */
  status: number;
  data?: T;
  /** why the server has refused, as a text for the user */
  message?: string;
  /** true after an HTTP error: `status` is then the HTTP status */
  isError?: true;
  /** what the user may do with the data: see, add, change, delete, export */
  perm?: { slct_in?: Mark; insrt_in?: Mark; updt_in?: Mark; dlte_in?: Mark; exprt_in?: Mark }[] | null;
}

/** 0 or 1, as a number or as text. */
export type Mark = number | string;

/** A ward secretariat. */
export interface SvmItem {
  svm_id: number;
  svm_nm: string;
  /** code in the state's finance systems */
  svm_qdrn_cd?: string;
  /** the position in which the user works for this secretariat */
  pstn_id?: number;
}

/** The department chosen on the dashboard. */
export interface Department {
  /** 0: all departments */
  id: number;
  name: string;
}

export interface Role {
  rle_id: number;
  rle_nm?: string;
  rle_shrt_cd?: string;
  /** level: 1 secretariat, 2 town, 3 district, 4 state */
  hrchy_id?: number;
  /** address of the first screen for this role; if empty, `firstScreen()` chooses one */
  app_mnu_home_pg?: string;
  rte_id?: number;
  bsms_add_in?: Mark;
  abc_add_in?: Mark;
}

/** The area that a user works in: the town, district and secretariats of their position. */
export interface Workplace {
  /** login name */
  usr_nm?: string;
  /** town (urban local body) */
  ulb_id?: number;
  ulb_nm?: string;
  /** the user's own secretariat */
  svm_id?: number;
  svm_nm?: string;
  svm_qdrn_cd?: string;
  wrd_id?: number;
  dstrt_id?: number;
  /** the town's and the district's id at the state secretariats department */
  lorq_ulb_id?: number;
  lorq_dstrct_id?: number;
  /** the secretariats of the position */
  svmData?: SvmItem[] | null;
}

export interface User {
  usr_id: number;
  /** display name */
  fst_nm?: string;
  /** family name; for the operator of a waste plant, the plant's name */
  lst_nm?: string;
  /** 1: the password must be changed before anything else */
  chnge_pwd_in?: Mark;
  /** the position in use */
  pstn_id?: number;
  roles?: Role;
  lctn?: Workplace;
}

/** One of the positions of an account. If there are several, the user chooses one after the login. */
export interface PositionItem {
  pstn_id: number;
  pstn_nm?: string;
  rle_nm?: string;
  hrchy_id?: number;
  svm_nm?: string;
  ulb_nm?: string;
  type?: string;
}

/** The account that is logged in, as the server describes it. */
export interface UserRecord {
  /** if the account is a citizen's: id, name, phone number */
  ctzn_id?: number;
  ctzn_nm?: string;
  ctzn_ph?: string;
  user: User;
  PstnsList?: PositionItem[] | null;
  clnts?: { ulb_id?: number }[] | null;
  /** added by the app: the `usr_id` in the token that came with this login */
  token_usr_id?: number;
}

/** What the session token says about the account. */
export interface TokenPayload {
  PstnsList?: PositionItem[] | null;
  usr_id?: number;
  user_name?: string;
  /** name of the account's role */
  org_usr_rle_nm?: string;
}

/** An entry of the side menu. It opens a screen, or is the heading of a group, or both. */
export interface MenuItem {
  mnu_itm_id?: number;
  mnu_itm_nm?: string;
  mnu_itm_icn_tx?: string;
  mnu_itm_url_tx?: string;
  /** if the entry is a group: its id and heading */
  prnt_mnu_itm_id?: number;
  prnt_mnu_itm_nm?: string;
  children?: MenuItem[] | null;
}
