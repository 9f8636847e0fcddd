import { kpfFixType } from '#common/kpf/kpf-record';
import { runFullCloudComparison } from './comparison/comparison-run';
import * as foundFiles from './comparison/found-files';
import { formatBytes, getCloudMotionStatus, getMotionFilePayloadSize } from './comparison/motion-check';
import { toComparisonDataTypeReport } from './comparison/reports';
import { resolveShareAccess } from './comparison/share-access';
import * as binaryFiles from './data-files/binary-files';
import {
  extractFileTimestampMs,
  isMotionFile,
  isSupportedDataFile,
  resolveFileDataType,
} from './data-files/file-names';
import { fromFile } from './data-files/record-files';
import * as textExports from './data-files/text-exports';
import { compareRecords, evaluateRecordGroup, groupRecordsByKey } from './matching/compare-records';
import * as eventComparisons from './matching/event-comparisons';
import { getExpectedKpfSatCount } from './matching/property-checks';

/** For the administration tool: reads the data files of the Tessary family, and compares them with the cloud. */
export const TessaryFileService = {
  // File names and contents
  isSupportedDataFile,
  resolveFileDataType,
  isMotionFile,
  extractFileTimestampMs,
  ...binaryFiles,
  ...textExports,
  resolveFixType: kpfFixType,
  parseKpfFile: fromFile(binaryFiles.parseKpf),
  parseAdf3File: fromFile(binaryFiles.parseAdf3),
  parseAdfFile: fromFile(binaryFiles.parseAdf),
  parseMorFile: fromFile(textExports.parseMor),
  parseDebugLogFile: fromFile(textExports.parseDebugLog),
  parseCsqFile: fromFile(textExports.parseCsq),
  parsePrxFile: fromFile(textExports.parsePrx),
  parseSepFile: fromFile(textExports.parseSep),

  // Matching records
  ...eventComparisons,
  compareRecords,
  groupRecordsByKey,
  evaluateRecordGroup,
  getExpectedKpfSatCount,

  // The run and its steps
  ...foundFiles,
  runFullCloudComparison,
  resolveShareAccess,
  getMotionFilePayloadSize,
  getCloudMotionStatus,
  formatBytes,
  toComparisonDataTypeReport,
};
