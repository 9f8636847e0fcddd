import type { AvailableDataEntry } from '#common/records/devices/device-data';
import { type DeviceDataType, isMotionData } from '#common/records/enumerations/connection';
import { EventTypeHelper } from '#web/shared/kinds/event-type-helper';

export type DataKind = 'normalData' | 'motionData';

/** Positions and events. What has no event table could not be kept. */
function isNormalData(dataType: DeviceDataType): boolean {
  return EventTypeHelper.fromDeviceData(dataType) !== undefined;
}

export function isOfKind(kind: DataKind, dataType: DeviceDataType): boolean {
  return kind === 'motionData' ? isMotionData(dataType) : isNormalData(dataType);
}

/** What can be downloaded of a kind. Mortality events are not counted beforehand, so they always can. */
export function downloadableData(kind: DataKind, entries: readonly AvailableDataEntry[] = []): AvailableDataEntry[] {
  return entries.filter(({ type, amount }) => isOfKind(kind, type) && amount !== 0);
}

/** Nothing for the types that have no event table. */
export function eventTableTitle(dataType: DeviceDataType): string | undefined {
  const eventType = EventTypeHelper.fromDeviceData(dataType);
  return eventType && EventTypeHelper.toTitleString(eventType);
}

export const uncountedMortalityHint = 'Info is not available before the download';
