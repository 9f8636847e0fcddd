/*
 * Defines the reports for a file, a collar and a whole run, and builds those for files. A file's
 * report comes either from a few given fields laid over failing defaults or from the result of a
 * record comparison. The passed flags are rolled up from files to collars and from collars to the
 * run by one rule.
 */
import type { AnyEventDto } from '#common/records/events/any-event';
import type { FileDataType } from '../data-files/file-names';
import type { ComparisonResult, Difference } from '../matching/compare-records';

/** For a motion file the totals and the matched and missing counts are bytes. */
export interface FileReport {
  dataType: FileDataType | 'NONE';
  fileName: string;
  /** The file is fully in the cloud. */
  passed: boolean;
  totalInFile: number;
  invalidInFileCount: number;
  duplicateInFileCount: number;
  totalInDatabase: number;
  matchedCount: number;
  missingInDatabaseCount: number;
  propertyMismatchCount: number;
  invalidRecords?: AnyEventDto[];
  duplicateRecords?: AnyEventDto[];
  /**
   * Records for a file of records, but rows of text for a motion file.
   */
  missingRecords?: AnyEventDto[] | { property: string; value: string }[];
  propertyMismatches?: { time?: string; differences: string[]; diffs: Difference[] }[];
  error?: string;
}

export interface CollarReport {
  deviceId: number;
  passed: boolean;
  dataTypes: FileReport[];
}

export interface ComparisonReport {
  overallPassed: boolean;
  devices: CollarReport[];
}

/** A failed report whose counts are 0, but for those given. */
export function fileReport(
  dataType: FileReport['dataType'],
  fileName: string,
  fields: Partial<FileReport>,
): FileReport {
  // The given fields come last and win, so a report passes only if the caller says so.
  return {
    dataType,
    fileName,
    passed: false,
    totalInFile: 0,
    invalidInFileCount: 0,
    duplicateInFileCount: 0,
    totalInDatabase: 0,
    matchedCount: 0,
    missingInDatabaseCount: 0,
    propertyMismatchCount: 0,
    ...fields,
  };
}

export function toComparisonDataTypeReport(
  dataType: FileDataType,
  fileName: string,
  result: ComparisonResult,
): FileReport {
  // What remains in `counts` is spread into the report unchanged, so its names must match those of
  // FileReport.
  const { isMatch, invalidInFile, duplicateInFile, missingInDatabase, propertyMismatches, ...counts } = result;
  return {
    dataType,
    fileName,
    passed: isMatch,
    ...counts,
    invalidRecords: invalidInFile,
    duplicateRecords: duplicateInFile,
    missingRecords: missingInDatabase,
    propertyMismatches: propertyMismatches.map(({ acquisitionTime, ...rest }) => ({ time: acquisitionTime, ...rest })),
  };
}

/**
 * The length check is needed because every() is true for an empty list, which would let a run
 * without collars pass.
 */
export const allPassed = (reports: readonly { passed: boolean }[]): boolean =>
  reports.length > 0 && reports.every(({ passed }) => passed);
