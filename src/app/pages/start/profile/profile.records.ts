export interface UserProfileRow {
  usr_id?: number;
  /** true if the server has sent no profile */
  isNew?: true;
  /** the user's name */
  fst_nm?: string;
  mble_ph?: string | number | null;
  eml_tx?: string | number | null;
}
