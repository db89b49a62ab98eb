/** The user as the server knows them. */
export interface UserProfileRow {
  usr_id: number;
  /** name */
  fst_nm: string;
  /** mobile number */
  mble_ph?: string | number | null;
  /** e-mail address */
  eml_tx?: string | null;
}
