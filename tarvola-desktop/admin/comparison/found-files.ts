/*
 * Gathers the files that a comparison has to look at. Names are matched to collars in the share's
 * root listing first, and in its Backup folder just for collars without a record file there. Each
 * collar is then cut down to the files near its newest one, and the record files are copied to a
 * local folder. A second step reads the files, drops repeats and hands the parsed records on, so
 * that the comparison need not read them again.
 */
import { statSync } from 'node:fs';
import { copyFile, mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import type { AnyEventDto } from '#common/records/events/any-event';
import { TimeUtil } from '#desktop/support/time.util';
import {
  extractFileTimestampMs,
  isMotionFile,
  isSupportedDataFile,
  recordFileKind,
  resolveFileDataType,
  type FileDataType,
} from '../data-files/file-names';
import { readRecordFile } from '../data-files/record-files';
import { listFolder } from './share-access';

export interface FoundFile {
  deviceId: number;
  fileName: string;
  /** The temporary copy; a motion file stays on the share. */
  localPath: string;
  parsedDataType?: FileDataType;
  parsedRecords?: AnyEventDto[];
}

const parallelCopies = 16;
const newestDays = 7;

/** Finds the files of each collar's latest download on the share, and copies all but the motion files. */
export async function copyDeviceFilesForComparison(
  sharePath: string,
  rootFiles: readonly string[],
  localFolder: string,
  collarIds: readonly number[],
): Promise<FoundFile[]> {
  await mkdir(localFolder, { recursive: true });
  const taken = new Map<string, FoundFile>();
  const filesOf = (id: number) => [...taken.values()].filter(({ deviceId }) => deviceId === id);
  const take = (folder: string, names: readonly string[], ids: readonly number[]) => {
    const supported = names.filter(isSupportedDataFile);
    for (const deviceId of ids) {
      // The lookahead keeps collar 12 from claiming a file of "Collar123".
      const pattern = new RegExp(`Collar${Number(deviceId)}(?!\\d)`, 'i');
      // A name is taken once, so a file found in the root wins over one of the same name in
      // Backup.
      for (const fileName of supported.filter((name) => !taken.has(name) && pattern.test(name))) {
        taken.set(fileName, { deviceId, fileName, localPath: join(folder, fileName) });
      }
    }
  };

  take(sharePath, rootFiles, collarIds);
  // This also picks collars with no files at all, since every() is true for an empty list.
  const withoutRecords = collarIds.filter((id) => filesOf(id).every(({ fileName }) => isMotionFile(fileName)));
  const backup = join(sharePath, 'Backup');
  if (withoutRecords.length > 0) take(backup, (await listFolder(backup)) ?? [], withoutRecords);

  const files = collarIds.flatMap((id) => newestOf(filesOf(id)));
  const pending = files.filter(({ fileName }) => !isMotionFile(fileName));
  while (pending.length > 0) {
    const copies = pending.splice(0, parallelCopies).map(async (file) => {
      const source = file.localPath;
      // The objects are shared with `files`, so the returned list carries the new path too.
      file.localPath = join(localFolder, file.fileName);
      await copyFile(source, file.localPath);
    });
    // No copy may still be running when a failure has the folder removed.
    await Promise.allSettled(copies);
    // allSettled never rejects, so this second wait is what passes a failed copy on to the caller.
    await Promise.all(copies);
  }
  return files;
}

function newestOf(files: readonly FoundFile[]): FoundFile[] {
  const stamps = files.map(({ fileName }) => extractFileTimestampMs(fileName));
  // The limit counts back from the collar's newest stamp, not from today. Names without a stamp
  // count as 0 here but as Infinity below, so they are kept and do not move the limit.
  const oldest = Math.max(...stamps.map((stamp) => stamp ?? 0)) - TimeUtil.days(newestDays);
  return files.filter((_, index) => (stamps[index] ?? Infinity) >= oldest);
}

/**
 * A motion file gives an empty record list, so its kind and size alone decide whether it repeats
 * another.
 */
export function getFileRecordsForDeduplication(fileName: string, path: string, collarId: number) {
  const [kind, dataType] = [recordFileKind(fileName), resolveFileDataType(fileName)] as const;
  return dataType === 'UNKNOWN' ? undefined : { dataType, records: kind ? readRecordFile(kind, path, collarId) : [] };
}

/** Drops a collar's later files that repeat an earlier one in kind, size and record times. The others come back read. */
export function filterDuplicateFiles(files: readonly FoundFile[]): FoundFile[] {
  const seen = new Set<string>();
  return files.flatMap((file) => {
    try {
      const read = getFileRecordsForDeduplication(file.fileName, file.localPath, file.deviceId);
      if (!read) return [file];
      const times = read.records.map(({ acquisitionTime }) => acquisitionTime);
      // The collar's id is part of the fingerprint, so equal files of two collars both stay.
      const fingerprint = [file.deviceId, read.dataType, statSync(file.localPath).size, times].join();
      if (seen.has(fingerprint)) return [];
      seen.add(fingerprint);
      return [{ ...file, parsedDataType: read.dataType, parsedRecords: read.records }];
    } catch {
      // The file's own comparison meets the failure again, and reports it.
      return [file];
    }
  });
}
