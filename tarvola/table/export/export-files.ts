import { Zip, ZipPassThrough } from 'fflate';
import { downloadBlob } from '#web/shared/export/download';

export interface ExportFile {
  name: string;
  content: Blob;
}

const readLength = 2 ** 20;
/** The plain form of an archive counts its bytes in 32 bits. What it holds beside the files is far below the reserve. */
const longestArchive = 2 ** 32 - 2 ** 26;

/** Downloads one file as it is, and several as one archive. */
export async function downloadFiles(files: readonly ExportFile[], archiveName: string): Promise<void> {
  if (files.length === 1) {
    downloadBlob(files[0].content, files[0].name);
  } else if (files.length > 1) {
    downloadBlob(await archiveOf(files), archiveName);
  }
}

async function archiveOf(files: readonly ExportFile[]): Promise<Blob> {
  if (files.reduce((length, { content }) => length + content.size, 0) > longestArchive) {
    throw new Error('The files are too large for one archive. Select fewer items or a shorter time.');
  }
  const parts: BlobPart[] = [];
  let pushed: Uint8Array | undefined;
  const zip = new Zip((error, chunk) => {
    if (error) throw error;
    // The browser keeps the files' bytes already, so the page adds only what stands around them.
    if (chunk !== pushed) parts.push(new Uint8Array(chunk));
  });
  const takenNames = new Set<string>();
  for (const { name, content } of files) {
    const entry = new ZipPassThrough(entryName(name, takenNames));
    zip.add(entry);
    for (let start = 0; start < content.size; start += readLength) {
      pushed = new Uint8Array(await content.slice(start, start + readLength).arrayBuffer());
      entry.push(pushed);
    }
    parts.push(content);
    entry.push(new Uint8Array(), true);
  }
  zip.end();
  return new Blob(parts, { type: 'application/zip' });
}

/** Names come from the user's data: a slash would make a path, and two equal names would overwrite each other. */
function entryName(wanted: string, takenNames: Set<string>): string {
  const flat = wanted.replace(/[/\\:*?"<>|]/g, '_');
  let name = flat;
  for (let number = 2; takenNames.has(name.toLowerCase()); number++) {
    name = flat.replace(/\.\w+$/, (extension) => ` (${number})${extension}`);
  }
  takenNames.add(name.toLowerCase());
  return name;
}
