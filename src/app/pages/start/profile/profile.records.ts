/** The user as the server knows them. */
export interface UserProfileRow {
  usr_id?: number;
  /** Whether the server has no row of them yet. */
  isNew?: true;
  /** name */
  fst_nm?: string;
  /** mobile number */
  mble_ph?: string | number | null;
  /** e-mail address */
  eml_tx?: string | number | null;
}
