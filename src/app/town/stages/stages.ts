export interface Stage {
  name: string;
  /** whether the stage is saved on the server */
  isSaved: boolean;
  /** whether the stage can't be changed any more */
  isReadOnly?: boolean;
  /** whether the phone has a draft of the stage */
  hasDraft?: boolean;
}
