/** What the event steps of a run go by. */
export const downloadSettings = {
  maxDownloadRequests: 0,
  downloadSliceSize: 0,
  /** The cloud's greatest event id at the start of the run: the mark that its downloads reach. */
  gtId: 0,
};
