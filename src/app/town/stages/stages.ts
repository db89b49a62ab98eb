export interface Stage {
  name: string;
  /** whether the server has stored the stage */
  done: boolean;
  /** whether the stage can't be changed any more */
  fixed?: boolean;
  /** whether the stage has an unsent draft */
  unsent?: boolean;
}
