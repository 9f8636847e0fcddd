/** The envelope that an operation may answer instead of throwing. The request channel raises the `error` of a failure. */
export interface SuccessResult {
  success: boolean;
  error?: string;
}
