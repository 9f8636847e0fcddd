/** The save dialog may stay open for a while before the browser reads the data. */
const keepAddressMilliseconds = 60_000;

/** Offers the data to the user as a file. */
export function downloadBlob(blob: Blob, fileName: string): void {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(blob);
  link.download = fileName;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), keepAddressMilliseconds);
}

/** The UTC time in a form that file names allow, as in "2026-01-02T03-04-05Z". */
export function fileNameTimestamp(time = new Date()): string {
  return `${time.toISOString().slice(0, 19).replaceAll(':', '-')}Z`;
}
