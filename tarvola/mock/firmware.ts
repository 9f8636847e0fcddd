/*
 * Supplies version parsing, the version gate for parameters, and the firmware part of an Alder
 * device's record. The installed version is parsed and compared with a short list of releases,
 * which yields the matching record and the newer ones.
 */
import type { FirmwareVersionDto, Version } from '#common/records/catalogue/firmware';

const alderClassId = '655f2cdd71d82c7571f2eade';

export function versionOf(text: string): Version {
  // The parts become numbers so that 10 ranks above 9. Text with fewer than three parts leaves the
  // rest undefined.
  const [major, minor, release] = text.split('.').map(Number);
  return { major, minor, release };
}

/** The gate of a parameter that older firmware lacks. */
export function since(version: string): { minFirmwareVersion: Version } {
  return { minFirmwareVersion: versionOf(version) };
}

const newestAlderFirmware: FirmwareVersionDto = {
  id: '69492ed44d32d90192d79d50',
  version: versionOf('4.2.0'),
  addedDeviceFeatures: [],
  removedDeviceFeatures: [],
  binaryChecksum: 'bc012038c098d2939dd4f5e11d0094c7',
  firmwareClassId: alderClassId,
  releaseDate: '2026-01-06T14:55:48.586Z',
  officialChangelog: '- REVISED: Schedules that use an offset',
  availableDeviceFeatures: [
    'HIGH_ACTIVITY_CAMERA_TRIGGER',
    'SHORT_HEADER_MESSAGE_FORMAT',
    'REMOTE_COMMAND_SET_LONG_PARAMETER',
  ],
};

/**
 * What is not overridden below, such as availableDeviceFeatures, comes from the newest release, so
 * a field added there also appears here.
 */
export const olderAlderFirmware: FirmwareVersionDto = {
  ...newestAlderFirmware,
  id: '6945cc5187366f55d56bafe2',
  version: versionOf('4.1.5'),
  removedDeviceFeatures: ['BROKEN_SCHEDULE_PERIOD_LENGTH'],
  binaryChecksum: 'c541d353382a2505afb86feff31d9376',
  releaseDate: '2025-12-19T22:06:09.093Z',
  officialChangelog:
    '- BUGFIX: Schedules whose period is not a whole number of days now keep that period; before, they started again at midnight of each following day(s)',
};

/** Newest first. */
const releases = [newestAlderFirmware, olderAlderFirmware];

/** Of a version that is not among its releases the catalogue knows nothing else. */
export function alderFirmware(installed: string) {
  const version = versionOf(installed);
  // The first part that differs decides, and equal versions give 0. With 4.1.5 installed, 4.2.0
  // leads by 1 and is the one newer release; with 4.2.6 installed it gives -6, so nothing is newer
  // and the bare version is returned.
  const lead = ({ version: { major, minor, release } }: FirmwareVersionDto) =>
    major - version.major || minor - version.minor || release - version.release;
  return {
    newestFirmwareVersion: newestAlderFirmware,
    firmwareVersion: releases.find((known) => lead(known) === 0) ?? { version, firmwareClassId: alderClassId },
    newerFirmwareVersions: releases.filter((known) => lead(known) > 0),
  };
}
