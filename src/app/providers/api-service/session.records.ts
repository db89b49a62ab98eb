/** What every reply of the server is wrapped in. */
export interface ApiReply<T = unknown> {
  /** 200: carried out; any other value: the server's reason for refusing */
  status: number;
  data?: T;
  /** text for the user when refused */
  message?: string;
  /** true after an HTTP error: `status` is then the HTTP status */
  isError?: true;
  /** permissions */
  perm?: { slct_in?: Mark; insrt_in?: Mark; updt_in?: Mark; dlte_in?: Mark; exprt_in?: Mark }[] | null;
}

/** 0 or 1, as a number or as text. */
export type Mark = number | string;

/** A ward secretariat. */
export interface SvmItem {
  svm_id: number;
  /** name */
  svm_nm: string;
  /** code in the state's finance systems */
  svm_qdrn_cd?: string;
  /** the user's position that this secretariat belongs to */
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
  /** name */
  rle_nm?: string;
  /** short code */
  rle_shrt_cd?: string;
  /** level: 1 secretariat, 2 town, 3 district, 4 state */
  hrchy_id?: number;
  /** the role's own first screen */
  app_mnu_home_pg?: string;
  rte_id?: number;
  bsms_add_in?: Mark;
  abc_add_in?: Mark;
}

/** The area that a position works in: its town, district and secretariats. */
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
  /** ward */
  wrd_id?: number;
  /** district */
  dstrt_id?: number;
  /** town and district at the state secretariats department */
  lorq_ulb_id?: number;
  lorq_dstrct_id?: number;
  /** the secretariats of the position */
  svmData?: SvmItem[] | null;
}

export interface User {
  usr_id: number;
  /** display name */
  fst_nm?: string;
  /** family name; of a plant operator, the plant's */
  lst_nm?: string;
  /** 1: the password must be changed before anything else */
  chnge_pwd_in?: Mark;
  /** the position in use */
  pstn_id?: number;
  roles?: Role;
  lctn?: Workplace;
}

/** One position of an account: a role at a place. */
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
  /** of a citizen: id, name, phone number */
  ctzn_id?: number;
  ctzn_nm?: string;
  ctzn_ph?: string;
  user: User;
  PstnsList?: PositionItem[] | null;
  clnts?: { ulb_id?: number }[] | null;
  /** not from the server: the `usr_id` in the token that came with this login */
  token_usr_id?: number;
}

/** The payload of the session token. */
export interface TokenPayload {
  PstnsList?: PositionItem[] | null;
  usr_id?: number;
  user_name?: string;
  /** name of the account's role */
  org_usr_rle_nm?: string;
}

/** An entry of the side menu: one that opens a screen, one that heads a group, or both. */
export interface MenuItem {
  mnu_itm_id?: number;
  /** name */
  mnu_itm_nm?: string;
  /** icon */
  mnu_itm_icn_tx?: string;
  /** address */
  mnu_itm_url_tx?: string;
  /** of a group: id and heading */
  prnt_mnu_itm_id?: number;
  prnt_mnu_itm_nm?: string;
  children?: MenuItem[] | null;
}
