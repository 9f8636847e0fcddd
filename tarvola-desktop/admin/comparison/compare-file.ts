/*
 * Compares one data file of a collar with what the cloud holds and turns the outcome into a
 * report. A name of a record kind has its records read, or takes over those parsed earlier, and
 * checks them against the cloud's records of that kind. Any other name is handled as a motion
 * file, whose payload size is checked against the lists of the share server and SharePoint.
 */
import type { AnyEventDto } from '#common/records/events/any-event';
import { QueryHardware } from '#desktop/hardware/query.hardware';
import { CatchUtil } from '#desktop/support/catch.util';
import { motionTypeOf, recordFileKind, resolveFileDataType, type RecordFileKind } from '../data-files/file-names';
import { readRecordFile } from '../data-files/record-files';
import * as comparisons from '../matching/event-comparisons';
import { isSignalQuality } from '../matching/property-checks';
import type { SharedBinDto, SharepointFileDto } from '../share/share-records';
import type { CloudPages, CloudQuery } from './cloud-pages';
import type { FoundFile } from './found-files';
import { getCloudMotionStatus, getMotionFilePayloadSize, motionReport } from './motion-check';
import { fileReport, toComparisonDataTypeReport, type FileReport } from './reports';

export type MotionLists = [share: SharedBinDto[], sharepoint: SharepointFileDto[]];

interface CloudSource {
  api: string;
  compare: comparisons.Comparison;
  extra?: Partial<CloudQuery>;
  /** The cloud keeps the two kinds of log together. */
  belongs?(record: AnyEventDto): boolean;
}

/**
 * CloudPages keeps downloads by operation alone, so kinds that share an api also share the first
 * caller's extra fields; give such kinds the same ones.
 */
const sources: Record<RecordFileKind, CloudSource> = {
  kpf: { api: 'GPSPositions', compare: comparisons.comparePositions, extra: { showInvalidPositions: true } },
  adf3: { api: 'Activities', compare: comparisons.compareActivities },
  mor: { api: 'Mortalities', compare: comparisons.compareMortalities },
  csq: {
    api: 'CollarLogEvents',
    compare: comparisons.compareCollarLogs,
    // Signal quality entries count here whatever their log type; the debug filter excludes them,
    // so no record belongs to both kinds.
    belongs: ({ logType, value }) => logType === 'TRANSMISSION_LOG' || isSignalQuality(value),
  },
  debug: {
    api: 'CollarLogEvents',
    compare: comparisons.compareCollarLogs,
    belongs: ({ logType, value }) => logType === 'SYSTEM_LOG' && !isSignalQuality(value),
  },
  prx: { api: 'Proximities', compare: comparisons.compareProximity },
  sep: { api: 'Separations', compare: comparisons.compareSeparation },
};

async function compareRecordsOf(kind: RecordFileKind, collarId: number, records: AnyEventDto[], cloud: CloudPages) {
  // These collars' activities go to a comparison of their own, which gets no CloudPages.
  if (kind === 'adf3' && (await QueryHardware.isFernwayCollar(collarId))) {
    return comparisons.compareActivitiesForDevice(collarId, records);
  }
  const { api, compare, extra, belongs = () => true } = sources[kind];
  return compare(records, (await cloud.fetchCloudData(`httpApi.${api}.getData`, extra)).filter(belongs));
}

/** Never fails: whatever goes wrong becomes the file's report, with all that was read of it counted as missing. */
export async function compareFile(
  { deviceId, fileName, localPath, parsedDataType, parsedRecords }: FoundFile,
  cloud: CloudPages,
  motionLists: () => Promise<MotionLists>,
): Promise<FileReport> {
  const dataType = parsedDataType ?? resolveFileDataType(fileName);
  const kind = recordFileKind(fileName);
  // Declared outside the try so that the catch still sees it: it stays 0 if reading fails, while
  // 500 records read before a failed download are reported as 500 missing.
  let totalInFile = 0;
  try {
    if (kind) {
      const records = parsedRecords ?? readRecordFile(kind, localPath, deviceId);
      totalInFile = records.length;
      return toComparisonDataTypeReport(dataType, fileName, await compareRecordsOf(kind, deviceId, records, cloud));
    }
    const type = motionTypeOf(fileName);
    totalInFile = await getMotionFilePayloadSize(localPath);
    return motionReport(type, fileName, totalInFile, getCloudMotionStatus(deviceId, type, ...(await motionLists())));
  } catch (failure) {
    const error = CatchUtil.errorMessage(failure);
    return fileReport(dataType, fileName, { totalInFile, missingInDatabaseCount: totalInFile, error });
  }
}
