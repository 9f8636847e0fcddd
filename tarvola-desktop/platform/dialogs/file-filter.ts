import { extname } from 'node:path';
import type { FileFilter } from '../interfaces/dialogs';

/** The save dialog's filter for files like this one; none for a name without an extension. */
export function filterFor(fileName: string): FileFilter | undefined {
  const extension = extname(fileName).slice(1);
  return extension ? { name: `${extension.toUpperCase()} Files`, extensions: [extension] } : undefined;
}
