/** What the shell has to know of a large import, whose events reach it in several requests. */
export interface ImportPortion {
  /** The collars of the whole import. */
  collarIds: number[];
  /** The last portion uploads what all of them have stored. */
  moreFollows: boolean;
}
