/*
 * Decides for each kind of event what makes two records the same and which fields must then agree,
 * and leaves the counting to compareRecords. Most of the comparisons first have the file's records
 * filtered for validity and pass both lists on, so that the rejected ones are counted as invalid.
 * Mortalities and collar logs also bring their own search for candidates, which removes records as
 * it hands them out and so depends on the order of the file. The variants for a device load its
 * stored records and run the same comparisons on them.
 */
import type { LogType } from '#common/records/enumerations/event';
import type { AnyEventDto } from '#common/records/events/any-event';
import { ActivityEntity } from '#desktop/database/entities/events/activity.entity';
import { CollarLogEntity } from '#desktop/database/entities/events/collar-log.entity';
import type { EventClass } from '#desktop/database/entities/events/event-kinds';
import { MortalityEntity } from '#desktop/database/entities/events/mortality.entity';
import { PositionEntity } from '#desktop/database/entities/events/position.entity';
import { ProximityEntity } from '#desktop/database/entities/events/proximity.entity';
import { SeparationEntity } from '#desktop/database/entities/events/separation.entity';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { DatabasePipeHardware } from '#desktop/hardware/pipes/database-pipe.hardware';
import { TimeUtil } from '#desktop/support/time.util';
import { compareRecords, timeOf, type CandidateFinder, type ComparisonResult, type KeyOf } from './compare-records';
import { checkCollarLog, checkPosition, equalFields, isSignalQuality, unsigned } from './property-checks';

export type Comparison = (file: AnyEventDto[], cloud: AnyEventDto[]) => ComparisonResult | Promise<ComparisonResult>;

const mortalityDelayHours = 24;

const validOf = (kind: EventClass, records: AnyEventDto[]) => DatabasePipeHardware.filterEvents(kind, records);

/**
 * No validity filter runs here, so each position of the file takes part and the invalid count is
 * 0.
 */
export function comparePositions(file: AnyEventDto[], cloud: AnyEventDto[]): ComparisonResult {
  return compareRecords(file, cloud, checkPosition);
}

export async function compareActivities(file: AnyEventDto[], cloud: AnyEventDto[]): Promise<ComparisonResult> {
  const check = equalFields({
    'Activity 1': 'activity1',
    'Activity 2': 'activity2',
    'Activity 3': 'activity3',
    Temperature: 'temperature',
  });
  return compareRecords(file, cloud, check, undefined, await validOf(ActivityEntity, file));
}

/** The cloud may date a mortality up to a day of whole hours later. Each of its records serves only once. */
const takeMortalities: CandidateFinder = (record, index) => {
  const time = timeOf(record);
  // Tries the same time first and then each later hour up to and including 24, so the nearest
  // record wins. Only exact whole hours are found: for 10:00 a record at 13:00 fits, one at 13:05
  // does not.
  for (let hours = 0; time !== undefined && hours <= mortalityDelayHours; hours++) {
    const key = time + TimeUtil.hours(hours);
    const found = index.get(key);
    // Deleting tells whether the key was there and also takes its records out of the index. With
    // file times 10:00 and 11:00 and cloud times 11:00 and 12:00, the first takes 11:00 and the
    // second moves on to 12:00.
    if (index.delete(key)) return found;
  }
  return undefined;
};

export async function compareMortalities(file: AnyEventDto[], cloud: AnyEventDto[]): Promise<ComparisonResult> {
  const valid = await validOf(MortalityEntity, file);
  return compareRecords(file, cloud, equalFields({ Status: 'status' }), takeMortalities, valid);
}

/**
 * Logs that differ only in how they were written share a key. A value of -56 counts as 200, and a
 * signal quality such as 25 gets the same type part whether it was filed as a system or a
 * transmission log. A log without a time has no key.
 */
export const getCollarLogUniqueKey: KeyOf = (log) => {
  const value = unsigned(log.value);
  const type = isSignalQuality(value) ? 'CSQ_SYSTEM' : log.logType;
  return log.acquisitionTime ? `${timeOf(log)}_${type ?? ''}_${value ?? ''}` : undefined;
};

/** A log without its equal in the cloud is paired with one of the same time that no other log of the file claims. */
export async function compareCollarLogs(file: AnyEventDto[], cloud: AnyEventDto[]): Promise<ComparisonResult> {
  const valid = await validOf(CollarLogEntity, file);
  // Keys of all valid file logs are collected before any pairing, so that a log early in the file
  // cannot take a cloud record that is the exact equal of a later one.
  const claimed = new Set(valid.map(getCollarLogUniqueKey));
  const unclaimed = Map.groupBy(
    cloud.filter((log) => log.acquisitionTime && !claimed.has(getCollarLogUniqueKey(log))),
    timeOf,
  );
  const findCandidates: CandidateFinder = (log, index) => {
    const others = unclaimed.get(timeOf(log)) ?? [];
    // Among the logs left at this time, one of the same type is preferred; if there is none,
    // findIndex gives -1 and the first is taken.
    const ofSameType = others.findIndex(({ logType }) => logType === log.logType);
    // The splice runs only when the exact key finds nothing, and removes the record so that it
    // serves one log. With none left it gives an empty list, and the log counts as missing.
    return index.get(getCollarLogUniqueKey(log)) ?? others.splice(Math.max(0, ofSameType), 1);
  };
  return compareRecords(file, cloud, checkCollarLog, findCandidates, valid, getCollarLogUniqueKey);
}

/**
 * The sensor is part of the key because one collar can report several sensors at the same time; by
 * time alone they would count as duplicates.
 */
const sensorKey: KeyOf = (event) => (event.acquisitionTime ? `${timeOf(event)}_${event.idSensor ?? ''}` : undefined);

export async function compareProximity(file: AnyEventDto[], cloud: AnyEventDto[]): Promise<ComparisonResult> {
  const check = equalFields({ RSSI: 'rssi', Alive: 'alive' });
  return compareRecords(file, cloud, check, undefined, await validOf(ProximityEntity, file), sensorKey);
}

export async function compareSeparation(file: AnyEventDto[], cloud: AnyEventDto[]): Promise<ComparisonResult> {
  const check = equalFields({ Received: 'received', Alive: 'alive' });
  return compareRecords(file, cloud, check, undefined, await validOf(SeparationEntity, file), sensorKey);
}

/** Makes a comparison run against a device's records in the local database. */
const forDevice = (kind: EventClass, compare: Comparison) => async (collarId: number, file: AnyEventDto[]) =>
  compare(file, await SelectQuery.dto.byKey(kind, ['idDevice', collarId]));

export const comparePositionsForDevice = forDevice(PositionEntity, comparePositions);
export const compareActivitiesForDevice = forDevice(ActivityEntity, compareActivities);
export const compareMortalitiesForDevice = forDevice(MortalityEntity, compareMortalities);
export const compareProximityForDevice = forDevice(ProximityEntity, compareProximity);
export const compareSeparationForDevice = forDevice(SeparationEntity, compareSeparation);

/**
 * The log type narrows only the stored side, and with it totalInDatabase. The file's logs are
 * compared as they come.
 */
export async function compareCollarLogsForDevice(collarId: number, file: AnyEventDto[], logType?: LogType) {
  const stored = await SelectQuery.dto.byKey(CollarLogEntity, ['idDevice', collarId]);
  return compareCollarLogs(file, logType ? stored.filter((log) => log.logType === logType) : stored);
}
