/** A large import reaches the shell in several requests, and is stored once all of them are there. */
export interface ImportPortion {
  /** The same for all portions of one import. */
  importId: string;
  /** Counts the portions from 0. */
  index: number;
  moreFollows: boolean;
}
