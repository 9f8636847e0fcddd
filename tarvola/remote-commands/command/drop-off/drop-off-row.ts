/*
 * Describes one row of the drop-off selection and how it becomes a release command. A row is
 * identified by its collar and its place on it, not by the drop-off, which the user may exchange.
 */
import type { DeviceTypeDto } from '#common/records/catalogue/device-type';
import type { DeviceCommandType } from '#common/records/enumerations/command';
import type { DropOffDto } from '#common/records/items/device';
import type { ShareDto } from '#common/records/items/share';
import type { CustomerNewRemoteCommandDto } from '#common/records/schedules/command';

/** One drop-off of a selected collar. */
export interface DropOffSelectionRow {
  idDevice: number;
  dropOffType: 'internal' | 'external';
  /**
   * The id in the collar's record. It stays the same when the user picks another drop-off.
   */
  dropOffId: number;
  /** Absent when the user cannot see the drop-off's own record. */
  dropOffExtended?: DropOffDto & { deviceType?: DeviceTypeDto };
  animalName?: string;
  deviceMetaInformation: { lastReception?: string };
  admins: ShareDto[];
  radioControl?: string;
  releaseTimeMode?: string;
  absoluteReleaseTime?: string;
  relativeReleaseTime?: string;
}

export type DropOffPlace = Pick<DropOffSelectionRow, 'idDevice' | 'dropOffType'>;

export function isSamePlace(first: DropOffPlace, second: DropOffPlace): boolean {
  return first.idDevice === second.idDevice && first.dropOffType === second.dropOffType;
}

/** A number above 0, or a word such as "ON". */
export function hasValidRadioControl(value: string | null | undefined): boolean {
  // For example "5" passes and "0" or "-1" fails, while "ON" parses to NaN and passes. A missing
  // or empty value fails before parsing.
  if (!value) return false;
  const number = parseInt(value, 10);
  return Number.isNaN(number) || number > 0;
}

/**
 * The record comes first because it reflects the user's choice; the collar's own id serves when
 * there is no record.
 */
export function releasedDropOffId(row: DropOffSelectionRow): string {
  return String(row.dropOffExtended?.id ?? row.dropOffId);
}

export function releaseCommand(
  row: DropOffSelectionRow,
  deviceCommandType: DeviceCommandType,
): CustomerNewRemoteCommandDto {
  // The command is addressed to the collar, and the drop-off appears only as text in data. Two
  // releases for one collar differ in that field.
  const deviceCommand = { data: releasedDropOffId(row), deviceCommandType };
  return { deviceClassWithOwnIdPool: 'COLLAR', idDevice: row.idDevice, deviceCommand };
}
