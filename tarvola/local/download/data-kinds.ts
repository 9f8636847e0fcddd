import type { AvailableDataEntry } from '#common/records/devices/device-data';
import { type DeviceDataType, isMotionData } from '#common/records/enumerations/connection';
import { EventTypeHelper } from '#web/shared/kinds/event-type-helper';

export type DataKind = 'normalData' | 'motionData';

/** They are downloaded together, as `COLLAR_LOGS`. */
const logTypes: readonly DeviceDataType[] = ['DEBUG_LOGS', 'IRIDIUM_CSQ', 'GSM_CSQ', 'IOT_CSQ', 'GLOBALSTAR_CSQ'];

/** What a device holds of a kind. Mortality events are not counted beforehand, so they may always be there. */
export function heldData(kind: DataKind, entries: readonly AvailableDataEntry[] = []): AvailableDataEntry[] {
  return entries.filter(
    ({ type, amount }) => amount !== 0 && !logTypes.includes(type) && isMotionData(type) === (kind === 'motionData'),
  );
}

/** Events without a table could not be kept. */
export function isDownloadable({ type }: Pick<AvailableDataEntry, 'type'>): boolean {
  return isMotionData(type) || EventTypeHelper.fromDeviceData(type) !== undefined;
}

export function downloadableData(kind: DataKind, entries?: readonly AvailableDataEntry[]): AvailableDataEntry[] {
  return heldData(kind, entries).filter(isDownloadable);
}

/** Nothing for the types that have no event table. */
export function eventTableTitle(dataType: DeviceDataType): string | undefined {
  const eventType = EventTypeHelper.fromDeviceData(dataType);
  return eventType && EventTypeHelper.toTitleString(eventType);
}

export const uncountedMortalityHint = 'Info is not available before the download';
