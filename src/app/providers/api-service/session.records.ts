/** The format of all the server's replies. */
export interface ApiReply<T = unknown> {
  /** 200: accepted; any other number: refused */
  status: number;
  data?: T;
  /** why the server has refused */
  message?: string;
  /** whether `status` is an HTTP error, such as 500 */
  isError?: true;
  /** what the user may do: see, add, change, delete, export */
  perm?: { slct_in?: Flag; insrt_in?: Flag; updt_in?: Flag; dlte_in?: Flag; exprt_in?: Flag }[] | null;
}

/** 0 or 1, as a number or as text. */
export type Flag = number | string;

/** A ward secretariat. */
export interface SvmItem {
  svm_id: number;
  svm_nm: string;
  /** code in the state's finance systems */
  svm_qdrn_cd?: string;
  /** the user's position in this secretariat */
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
  /** address of this role's first screen */
  app_mnu_home_pg?: string;
  rte_id?: number;
  bsms_add_in?: Flag;
  abc_add_in?: Flag;
}

/** The area of a user's position: its town, district and secretariats. */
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
  /** the town's id in requests for a list of staff */
  lorq_ulb_id?: number;
  /** the district's id in requests for a list of staff */
  lorq_dstrct_id?: number;
  /** the secretariats that the position includes */
  svmData?: SvmItem[] | null;
}

export interface User {
  usr_id: number;
  /** display name */
  fst_nm?: string;
  /** family name; for plant operators, the plant's name */
  lst_nm?: string;
  /** whether the password must be changed first */
  chnge_pwd_in?: Flag;
  /** the position in use */
  pstn_id?: number;
  roles?: Role;
  lctn?: Workplace;
}

/** A position of an account. If there are several, the user chooses one. */
export interface PositionItem {
  pstn_id: number;
  pstn_nm?: string;
  rle_nm?: string;
  hrchy_id?: number;
  svm_nm?: string;
  ulb_nm?: string;
  type?: string;
}

/** The account that is logged in. */
export interface UserRecord {
  ctzn_id?: number;
  ctzn_nm?: string;
  ctzn_ph?: string;
  user: User;
  PstnsList?: PositionItem[] | null;
  clnts?: { ulb_id?: number }[] | null;
  /** the `usr_id` in the login's token; added by the app */
  token_usr_id?: number;
}

export interface TokenPayload {
  PstnsList?: PositionItem[] | null;
  usr_id?: number;
  user_name?: string;
  /** name of the role */
  org_usr_rle_nm?: string;
}

/** An entry of the side menu: a screen, the heading of a group, or both. */
export interface MenuItem {
  mnu_itm_id?: number;
  mnu_itm_nm?: string;
  mnu_itm_icn_tx?: string;
  mnu_itm_url_tx?: string;
  /** id of the group, if the entry is one */
  prnt_mnu_itm_id?: number;
  /** heading of the group */
  prnt_mnu_itm_nm?: string;
  children?: MenuItem[] | null;
}
