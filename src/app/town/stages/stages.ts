export interface Stage {
  name: string;
  /** whether the stage is saved on the server */
  done: boolean;
  /** whether the stage can't be changed any more */
  fixed?: boolean;
  /** whether the phone has a draft of the stage */
  unsent?: boolean;
}
