/*
 * Turns firmware records into the texts of the update dialog: a version number, the same with its
 * release date, and the joined change notes.
 */
import type { FirmwareVersionDto } from '#common/records/catalogue/firmware';
import type { DeviceConnection } from '#common/records/devices/connection';
import { toDateTime } from '#web/shared/dates/date-time';

type Firmware = Pick<FirmwareVersionDto, 'version' | 'releaseDate'>;

export function getFirmwareVersion({ version: { major, minor, release } }: Firmware): string {
  return `${major}.${minor}.${release}`;
}

/** As in "3.1.3 (27-03-2026)". */
export function versionWithDate(firmware: Firmware | undefined): string {
  if (!firmware) return '';
  // The date is converted to local time first, so it can differ by a day from the stored one.
  const date = firmware.releaseDate && toDateTime(firmware.releaseDate).toLocal().toFormat('dd-MM-yyyy');
  return date ? `${getFirmwareVersion(firmware)} (${date})` : getFirmwareVersion(firmware);
}

/** The notes of every version that the update brings. */
export function changeNotes(connection: DeviceConnection): string {
  const { isBootloader, newestFirmwareVersion, newerFirmwareVersions = [] } = connection;
  // A device in its bootloader gets just the newest version's notes.
  const versions = isBootloader && newestFirmwareVersion ? [newestFirmwareVersion] : newerFirmwareVersions;
  return versions
    .map((firmware) => {
      const heading = newerFirmwareVersions.length > 1 ? `Version: ${getFirmwareVersion(firmware)}\n` : '';
      // Each note ends its own line, so the joining line break leaves a blank line between two
      // versions.
      return `${heading}${firmware.officialChangelog ?? ''}\n`;
    })
    .join('\n');
}
