import { ErrorEnum } from '#common/error.enum';
import { inWords, readRequestFailure } from '#common/request-failure';

type Text = string | null | undefined;

/** As a notice's `error`: show nothing. */
export const noSnackBar = () => 'noSnackBarErrorMessage';

/** Of a request's failure only the kind counts: its path may hold the word, and "abort" is a cloud that does not answer. */
export function isCancelled(message: string): boolean {
  const request = readRequestFailure(message);
  return request ? request.kind === ErrorEnum.CANCEL : /cancel|abort/i.test(message);
}

export function hideCancel(message: Text, text: string): string | undefined {
  if (!message) return undefined;
  return isCancelled(message) ? noSnackBar() : text;
}

/** After a device read, these mean that only the upload to the cloud failed. */
export const warningTags = () => [': server', ': client', 'need to be online'];

export function isWarning(text: Text): boolean {
  // Records that were not stored are never a mere warning, though the database's message may well name a server.
  if (text?.includes('data handler of device')) return false;
  return warningTags().some((tag) => text?.includes(tag));
}

const uploadFailures = Object.entries({
  'too many events': 'Upload limit for this collar reached',
  'too many requests': 'current upload limit reached. Please try again later',
  'need to be online': 'Application is in offline mode',
});

export function readDataWarning(text: Text): string | undefined {
  return isWarning(text) ? withoutUpload('Data download successful.', text) : undefined;
}

/** For what is stored here, but has not reached the cloud. */
export function withoutUpload(success: string, failure: Text): string {
  const cause = uploadFailures.find(([tag]) => failure?.includes(tag))?.[1] ?? inWords(failure ?? '');
  return `${success} No data upload to Tarvola Web. Cause: ${cause}.`;
}

/** Makes sure that the text reads as an error. */
export function parsedError(text: Text): Text {
  const words = text && inWords(text);
  return !words || words.includes('rror') ? words : `Error: ${words}`;
}
