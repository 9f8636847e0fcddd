/*
 * Judges by size alone whether a motion file has reached the cloud. The file's payload is measured
 * by leaving out a header sector and stepping backwards over erased ones, while the cloud's side
 * comes from sector counts in the lists of the share server and SharePoint. The smaller of the two
 * cloud sizes is set against the payload, so a file absent from either place counts as 0 bytes
 * there.
 */
import { open } from 'node:fs/promises';
import type { MotionDataType } from '#common/records/enumerations/motion';
import type { SharedBinDto, SharepointFileDto } from '../share/share-records';
import { fileReport, type FileReport } from './reports';

export type CloudMotionStatus = ReturnType<typeof getCloudMotionStatus>;

const sectorBytes = 512;
const blockBytes = 64 * sectorBytes;
const erasedWord = 0xffffffff;
const headerWords = /QUILLMARK|ORBETH RECORDER|ORBETH KINETIC/;

export function formatBytes(bytes = 0): string {
  if (bytes < 1024) return `${bytes} B`;
  if (bytes < 1024 ** 2) return `${(bytes / 1024).toFixed(1)} KB`;
  return bytes < 1024 ** 3 ? `${(bytes / 1024 ** 2).toFixed(1)} MB` : `${(bytes / 1024 ** 3).toFixed(2)} GB`;
}

/** The bytes of a motion file without its header and the erased sectors at its end. */
export async function getMotionFilePayloadSize(path: string): Promise<number> {
  const file = await open(path);
  try {
    const { size } = await file.stat();
    // Less than one sector is counted whole, with no look for a header or erased data.
    if (size < sectorBytes) return size;
    const read = async (position: number, length: number) =>
      (await file.read(Buffer.alloc(length), 0, length, position)).buffer;
    // A file that is whole blocks plus one sector, such as 32768 + 512 = 33280 bytes, is taken to
    // have a header without reading it. Otherwise the words in the first sector decide.
    const hasHeader =
      (size > sectorBytes && size % blockBytes === sectorBytes) ||
      headerWords.test((await read(0, sectorBytes)).toString('ascii'));
    const start = hasHeader ? sectorBytes : 0;

    // A partial sector at the end is left out: 33380 bytes with a header give 33380 - 512 - 100 =
    // 32768.
    let payload = size - start - (size % sectorBytes);
    while (payload > 0) {
      const length = Math.min(payload, blockBytes);
      const block = await read(start + payload - length, length);
      // Goes from the last sector to the first and looks at the first word of each. The first one
      // not erased ends the count, so erased sectors before it still count as payload.
      for (let offset = length - sectorBytes; offset >= 0; offset -= sectorBytes) {
        if (block.readUInt32LE(offset) !== erasedWord) return payload;
        payload -= sectorBytes;
      }
    }
    return 0;
  } finally {
    await file.close();
  }
}

/**
 * Text that is not JSON, or has no numeric count, gives undefined, so that the caller can fall
 * back to another source.
 */
function describedSectors(description = ''): number | undefined {
  try {
    const { numberOfSectors } = JSON.parse(description);
    return typeof numberOfSectors === 'number' ? numberOfSectors : undefined;
  } catch {
    return undefined;
  }
}

export function getCloudMotionStatus(
  collarId: number,
  dataType: MotionDataType,
  shareFiles: readonly SharedBinDto[],
  sharepointFiles: readonly SharepointFileDto[],
) {
  const onShare = shareFiles.filter(
    (file) => !file.exported && file.collarId === collarId && file.dataType === dataType,
  );
  // Kept by name, so that a SharePoint file without a count of its own can borrow that of its
  // namesake on the share server.
  const shareSectors = new Map(onShare.map(({ name, numberOfSectors }) => [name, numberOfSectors ?? 0]));
  // Anchored at both ends, so neither another collar's file nor a name with extra parts matches;
  // the 14-digit stamp may be absent.
  const ownName = new RegExp(`^${dataType}_Collar${Number(collarId)}(_\\d{14})?\\.bin(v2)?$`, 'i');
  const sharepointSectors = sharepointFiles.flatMap((file) => {
    const name = file.name.replace(/\.zst$/i, '');
    return ownName.test(name) ? [describedSectors(file.description) ?? shareSectors.get(name) ?? 0] : [];
  });
  // The largest single file counts, not the sum: 64 and 100 sectors give 51200 bytes. The leading
  // 0 covers an empty list, for which Math.max would give -Infinity.
  const adminShareSize = sectorBytes * Math.max(0, ...shareSectors.values());
  const sharepointSize = sectorBytes * Math.max(0, ...sharepointSectors);
  return {
    onAdminShare: onShare.length > 0,
    onSharepoint: sharepointSectors.length > 0,
    adminShareSize,
    sharepointSize,
    cloudFileSize: Math.min(adminShareSize, sharepointSize),
  };
}

/** A motion file has arrived when both the share server and SharePoint hold at least its payload. */
export function motionReport(
  dataType: MotionDataType,
  fileName: string,
  size: number,
  cloud: CloudMotionStatus,
): FileReport {
  // A larger cloud file does not make this negative. A payload of 51200 bytes against 32768 in the
  // cloud leaves 18432 missing, shown as "18.0 KB".
  const missing = Math.max(0, size - cloud.cloudFileSize);
  const places = [
    { property: 'Admin Share', isThere: cloud.onAdminShare, bytes: cloud.adminShareSize },
    { property: 'SharePoint', isThere: cloud.onSharepoint, bytes: cloud.sharepointSize },
  ];
  const lacking = places.filter(({ isThere }) => !isThere).map(({ property }) => property);
  // The second text is right just when something is missing; the report below drops these details
  // otherwise.
  const status =
    lacking.length > 0
      ? `Not uploaded to ${lacking.join(' or ')}`
      : `Cloud ${dataType} file is smaller than server file`;
  const details = [
    { property: 'Status', value: status },
    { property: 'Server File Size', value: formatBytes(size) },
    ...places.map(({ property, isThere, bytes }) => ({
      property,
      value: isThere ? formatBytes(bytes) : 'Not uploaded',
    })),
    { property: 'Missing Size', value: formatBytes(missing) },
  ];
  return fileReport(dataType, fileName, {
    passed: missing === 0,
    totalInFile: size,
    totalInDatabase: cloud.cloudFileSize,
    matchedCount: size - missing,
    missingInDatabaseCount: missing,
    missingRecords: missing === 0 ? [] : details,
  });
}
