import type { AnyEventDto } from '#common/records/events/any-event';
import { SATELLITE_CHANNELS } from '#common/records/events/position';
import type { Difference, PropertyCheck } from './compare-records';

const kpfChannels = 11;
/** Keeps a difference of exactly the tolerance within it, whatever binary fractions make of it. */
const roundingSlack = 1e-9;

function differ(property: string, fileValue: unknown, dbValue: unknown, tolerance = 0): Difference[] {
  const areEqual =
    typeof fileValue === 'number' && typeof dbValue === 'number'
      ? Math.abs(fileValue - dbValue) <= tolerance + roundingSlack
      : (fileValue ?? undefined) === (dbValue ?? undefined);
  return areEqual ? [] : [{ property, fileValue, dbValue }];
}

/** The check that these fields, by their display names, are equal. */
export const equalFields =
  (fields: Record<string, keyof AnyEventDto>): PropertyCheck =>
  (file, cloud) =>
    Object.entries(fields).flatMap(([property, field]) => differ(property, file[field], cloud[field]));

/** What a KPF record, with its eleven channels and five bits for a satellite's id, would count of a cloud position. */
export function getExpectedKpfSatCount(position: AnyEventDto): number | undefined {
  const ids = SATELLITE_CHANNELS.map((channel) => position[`ch${channel}SatId`]);
  if (ids.some((id) => id != null)) return ids.slice(0, kpfChannels).filter((id) => (id ?? 0) & 31).length;
  return position.satCount == null ? undefined : Math.min(position.satCount, kpfChannels);
}

const rounded = (degrees?: number) => (degrees == null ? undefined : Number(degrees.toFixed(5)));

export const checkPosition: PropertyCheck = (file, cloud) => {
  const satellites = file.satCount ?? 0;
  const areSatellitesEqual = [cloud.satCount, getExpectedKpfSatCount(cloud)].some(
    (count) => satellites === (count ?? 0),
  );
  return [
    ...differ('Latitude', rounded(file.latitude), rounded(cloud.latitude), 0.000_05),
    ...differ('Longitude', rounded(file.longitude), rounded(cloud.longitude), 0.000_05),
    ...differ('Altitude', file.altitude, cloud.altitude, 5),
    ...differ('Fix Type', file.fixType, cloud.fixType),
    ...differ('DOP', file.dop, cloud.dop, 0.05),
    ...(areSatellitesEqual ? [] : [{ property: 'Satellites', fileValue: file.satCount, dbValue: cloud.satCount }]),
    ...differ('Main Voltage', file.mainVoltage, cloud.mainVoltage, 0.1),
    ...differ('Temperature', file.temperature, cloud.temperature),
  ];
};

/** Such a value is a signal quality, whichever log type it was filed under. */
export const isSignalQuality = (value?: number): boolean => value != null && value >= 20 && value <= 0xffff;

/** The exports write some values as signed bytes. */
export const unsigned = (value?: number): number | undefined => (value != null && value < 0 ? value + 256 : value);

export const checkCollarLog: PropertyCheck = (file, cloud) => {
  const isSignedByteMatch = (file.value ?? 0) < 0 && unsigned(file.value) === cloud.value;
  if (isSignedByteMatch) return [];
  return [
    ...(isSignalQuality(file.value) ? [] : differ('Log Type', file.logType, cloud.logType)),
    ...differ('Value', file.value, cloud.value),
  ];
};
