/*
 * Compares the events of a file with those held elsewhere and sums up what matches, differs or is
 * missing. File records are grouped by key, each group looks up its candidates on the other side,
 * and one record of the group then stands for it in the result. The key, the check of the fields
 * and the search for candidates are passed in, so that each kind of event can bring its own.
 * Groups are handled one after the other in file order, which matters to a search that uses up
 * candidates.
 */
import type { AnyEventDto } from '#common/records/events/any-event';
import { ConvertUtil } from '#desktop/support/convert.util';

export interface Difference {
  property: string;
  fileValue: unknown;
  dbValue: unknown;
}

export interface PropertyMismatch {
  acquisitionTime?: string;
  differences: string[];
  diffs: Difference[];
}

/**
 * With valid records taken from the file, matched, mismatched and missing groups plus duplicates
 * and invalid records add up to totalInFile: of 10 records, 1 invalid and 2 duplicates leave 7
 * groups.
 */
export interface ComparisonResult {
  totalInFile: number;
  invalidInFileCount: number;
  invalidInFile: AnyEventDto[];
  duplicateInFileCount: number;
  duplicateInFile: AnyEventDto[];
  totalInDatabase: number;
  matchedCount: number;
  propertyMismatchCount: number;
  propertyMismatches: PropertyMismatch[];
  missingInDatabaseCount: number;
  missingInDatabase: AnyEventDto[];
  isMatch: boolean;
}

type Key = number | string;
export type KeyOf = (record: AnyEventDto) => Key | undefined;
export type PropertyCheck = (file: AnyEventDto, cloud: AnyEventDto) => Difference[];
export type CandidateFinder = (
  file: AnyEventDto,
  index: Map<Key | undefined, AnyEventDto[]>,
) => AnyEventDto[] | undefined;

/**
 * A null result becomes undefined, which stands for "no key".
 */
export const timeOf = ({ acquisitionTime }: AnyEventDto): number | undefined =>
  ConvertUtil.stringToTime(acquisitionTime) ?? undefined;

/** In the order of first appearance. A record without a key is a group of its own. */
export function groupRecordsByKey(records: readonly AnyEventDto[], keyOf: KeyOf): AnyEventDto[][] {
  // Each Symbol() is a new value, so records without a key are not taken for duplicates of each
  // other.
  return [...Map.groupBy(records, (record) => keyOf(record) ?? Symbol()).values()];
}

/** Chooses the one record that stands for a group: the last that equals a candidate, else the closest. */
export function evaluateRecordGroup(
  group: readonly AnyEventDto[],
  candidates: readonly AnyEventDto[] = [],
  check?: PropertyCheck,
) {
  let chosen = group.length - 1;
  let diffs: Difference[] | undefined;
  // Runs from the last record to the first and stops at the first full match. If three records
  // have 2, 0 and 1 differences, the last is chosen first, then the middle one replaces it and
  // ends the search; the other two become duplicates.
  for (let index = group.length - 1; index >= 0 && diffs?.length !== 0; index--) {
    for (const candidate of candidates) {
      const found = check?.(group[index], candidate) ?? [];
      // Only fewer differences replace a choice, so a tie keeps the later record and the earlier
      // candidate. Without any candidate diffs stays undefined, which makes the group missing.
      if (!diffs || found.length < diffs.length) [chosen, diffs] = [index, found];
    }
  }
  const outcome = diffs && (diffs.length === 0 ? 'matched' : 'mismatch');
  return {
    outcome: outcome ?? 'missing',
    record: group[chosen],
    diffs: diffs ?? [],
    duplicates: group.toSpliced(chosen, 1),
  };
}

/** Sets the records of one file against those that the cloud, or the local database, holds for the same collar. */
export function compareRecords(
  fileRecords: readonly AnyEventDto[],
  cloudRecords: readonly AnyEventDto[],
  check?: PropertyCheck,
  findCandidates?: CandidateFinder,
  validRecords = fileRecords,
  keyOf: KeyOf = timeOf,
): ComparisonResult {
  const index = Map.groupBy(cloudRecords, keyOf);
  // Otherwise a file record without a key would be matched with cloud records that have none
  // either.
  index.delete(undefined);
  // Membership goes by object identity, so validRecords must hold the very objects of fileRecords,
  // not copies.
  const valid = new Set(validRecords);
  const groups = groupRecordsByKey(validRecords, keyOf).map((group) => {
    const last = group[group.length - 1];
    return evaluateRecordGroup(group, findCandidates ? findCandidates(last, index) : index.get(keyOf(last)), check);
  });
  const { matched = [], mismatch = [], missing = [] } = Object.groupBy(groups, ({ outcome }) => outcome);
  const invalidInFile = fileRecords.filter((record) => !valid.has(record));
  const duplicateInFile = groups.flatMap(({ duplicates }) => duplicates);
  return {
    totalInFile: fileRecords.length,
    invalidInFileCount: invalidInFile.length,
    invalidInFile,
    duplicateInFileCount: duplicateInFile.length,
    duplicateInFile,
    totalInDatabase: cloudRecords.length,
    matchedCount: matched.length,
    propertyMismatchCount: mismatch.length,
    propertyMismatches: mismatch.map(({ record, diffs }) => ({
      acquisitionTime: record.acquisitionTime,
      differences: diffs.map(
        ({ property, fileValue, dbValue }) => `${property}(${fileValue ?? 'none'}!=${dbValue ?? 'none'})`,
      ),
      diffs,
    })),
    missingInDatabaseCount: missing.length,
    missingInDatabase: missing.map(({ record }) => record),
    isMatch: groups.length > 0 && matched.length === groups.length,
  };
}
