import { strToU8, Zip, ZipPassThrough } from 'fflate';
import { downloadBlob } from '#web/shared/export/download';

export interface ExportFile {
  name: string;
  pieces: Iterable<string>;
}

/** Downloads one file as it is, and several as one archive. */
export function downloadFiles(files: readonly ExportFile[], contentType: string, archiveName: string): void {
  if (files.length === 1) {
    downloadBlob(new Blob([...files[0].pieces], { type: contentType }), files[0].name);
  } else if (files.length > 1) {
    downloadBlob(archiveOf(files), archiveName);
  }
}

function archiveOf(files: readonly ExportFile[]): Blob {
  const chunks: BlobPart[] = [];
  const archive = new Zip((error, chunk) => {
    if (error) throw error;
    chunks.push(new Uint8Array(chunk));
  });
  const takenNames = new Set<string>();
  for (const { name, pieces } of files) {
    const entry = new ZipPassThrough(entryName(name, takenNames));
    archive.add(entry);
    for (const piece of pieces) entry.push(strToU8(piece));
    entry.push(new Uint8Array(), true);
  }
  archive.end();
  return new Blob(chunks, { type: 'application/zip' });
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
