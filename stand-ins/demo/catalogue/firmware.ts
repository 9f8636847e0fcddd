/*
 * Builds the demo catalogue's firmware, board and bootloader records from the small table of
 * firmware lines below. Each device type is matched to one line by lineOf, and that match decides
 * its releases, its firmware class and its board version. The exported arrays are computed once,
 * when the module loads, so the constants and arrow functions they use must be declared above
 * them. Ids that are not written out are hashed from fixed text and therefore stay the same from
 * run to run.
 */
import { createHash } from 'node:crypto';
import type { DeviceTypeDto, PcbTypeDto } from '#common/records/catalogue/device-type';
import type {
  BootloaderVersionDto,
  FirmwareClassDto,
  FirmwareVersionDto,
  Version,
} from '#common/records/catalogue/firmware';
import { classIdentifierOf, deviceTypes } from './device-types';

const IMAGE_BYTES = 48 * 1024;

type Release = [version: string, date: string, changes: string, id?: string];

interface FirmwareLine {
  id: string;
  /**
   * The first line that returns true takes the type, so a test may rely on the lines before it
   * having said no.
   */
  fits(type: DeviceTypeDto): boolean;
  pcb: [major: number, minor: number];
  /** Oldest first. */
  releases: Release[];
  /** Newer than the releases, and not yet offered to customers. */
  trial?: Release;
}

/** A device type belongs to the first line that fits it. */
const lines: FirmwareLine[] = [
  {
    id: '655f2cdd71d82c7571f2eade',
    fits: ({ name }) => name.startsWith('Orbeth Alder'),
    pcb: [3, 2],
    releases: [
      ['3.7.6', '2024-03-15', 'More reliable fixes under dense canopy.'],
      ['4.1.5', '2025-12-19', 'High activity can trigger the camera.', '6945cc5187366f55d56bafe2'],
      [
        '4.2.0',
        '2025-12-22',
        'Lower power use between fixes.\nLong parameters can be set remotely.',
        '69492ed44d32d90192d79d50',
      ],
    ],
    trial: ['4.2.6', '2026-03-09', 'Faster download of motion data.'],
  },
  {
    id: '655f2cdd71d82c7571f2eadf',
    fits: (type) => classIdentifierOf(type) === 1,
    pcb: [1, 4],
    releases: [
      ['3.0.8', '2024-09-02', 'Quicker Bluetooth connection.'],
      ['3.1.3', '2025-06-11', 'The number of Iridium retries can be set.'],
    ],
    trial: ['3.2.3', '2026-01-20', 'Revised mortality detection.'],
  },
  {
    id: '655f2cdd71d82c7571f2eae0',
    // Takes whatever the earlier lines left over, so it has to stay last; a line placed after it
    // would get no device types.
    fits: () => true,
    pcb: [1, 0],
    releases: [
      ['1.8.2', '2024-05-21', 'A more accurate clock.'],
      ['2.0.1', '2025-08-04', 'Longer standby time.'],
    ],
  },
];

/**
 * Keyed by the exact name of the device type. These fields replace the computed ones in pcbTypeOf,
 * so Orbeth Alder Globalstar gets board 3.0 although its firmware line says 3.2.
 */
const knownBoards: Record<string, Partial<PcbTypeDto>> = {
  'Orbeth Alder Iridium': { id: '62ce86de446a5a5a68bd7fab', rfId: '0x0007' },
  'Orbeth Alder Globalstar': { id: '62ce86de446a5a5a68bd7fb2', minor: 0 },
  'Orbeth Birch Iridium': { id: '62ce86de446a5a5a68bd7fbc' },
};

const digest = (content: string | Uint8Array) => createHash('md5').update(content).digest('hex');
/**
 * An MD5 digest has 32 hex digits, and the first 24 make an id as long as those written out in the
 * table. A change to the hashed text changes the id.
 */
const derivedId = (text: string) => digest(text).slice(0, 24);
const lineOf = (type: DeviceTypeDto) => lines.find((line) => line.fits(type)) ?? lines[0];

export const versionText = ({ major, minor, release }: Version) => `${major}.${minor}.${release}`;

/** The line "FIRMWARE <version>" over and over, so that a simulated device can tell what it was given. */
export function firmwareImage(version: Version): Uint8Array<ArrayBuffer> {
  // The text is repeated until the buffer is full, and the last copy is cut off. For 4.2.0 the
  // line has 15 bytes, so 3,276 whole copies fit into the 49,152 bytes and the image ends in
  // "FIRMWARE 4.2".
  return Buffer.alloc(IMAGE_BYTES, `FIRMWARE ${versionText(version)}\n`);
}

/**
 * Size and checksum are taken from the same bytes that firmwareImage returns for this version, so
 * they match a generated image. Version 3.7.6 has major 3 and gets an empty feature list, while
 * 4.1.5 gets the three features.
 */
function toVersion(line: FirmwareLine, [text, date, changes, id]: Release, isReleased: boolean): FirmwareVersionDto {
  const [major, minor, release] = text.split('.').map(Number);
  const version = { major, minor, release };
  return {
    id: id ?? derivedId(line.id + text),
    firmwareClassId: line.id,
    version,
    releaseDate: `${date}T00:00:00.000Z`,
    officialChangelog: changes,
    releaseForCustomer: isReleased,
    binarySize: IMAGE_BYTES,
    binaryChecksum: digest(firmwareImage(version)),
    availableDeviceFeatures:
      major >= 4
        ? ['SHORT_HEADER_MESSAGE_FORMAT', 'REMOTE_COMMAND_SET_LONG_PARAMETER', 'HIGH_ACTIVITY_CAMERA_TRIGGER']
        : [],
  };
}

/**
 * Within a line the releases stay oldest first and the trial comes last. releasesOf passes this
 * order on, and buildDevice picks its firmware by position.
 */
export const firmwareVersions: FirmwareVersionDto[] = lines.flatMap((line) => [
  ...line.releases.map((release) => toVersion(line, release, true)),
  ...(line.trial ? [toVersion(line, line.trial, false)] : []),
]);

/**
 * The class number is the position in the table, so moving a line renumbers the classes.
 */
export const firmwareClasses: FirmwareClassDto[] = lines.map((line, index) => ({
  id: line.id,
  firmwareClass: index + 1,
  firmwareClassVersion: 1,
  pcbMajorVersions: [line.pcb[0]],
  deviceTypeIds: deviceTypes.filter((type) => lineOf(type) === line).map(({ id }) => id),
}));

/**
 * The entry from knownBoards is spread last so that it can override computed values; for a name
 * that is not listed there it adds nothing.
 */
export function pcbTypeOf(type: DeviceTypeDto): PcbTypeDto {
  const [major, minor] = lineOf(type).pcb;
  return {
    id: derivedId(`board ${type.id}`),
    deviceClassIdentifier: classIdentifierOf(type),
    deviceTypeIdentifier: type.identifier,
    major,
    minor,
    possibleDeviceTypeIds: [type.id],
    ...knownBoards[type.name],
  };
}

/**
 * The word in front of the type id keeps this id different from the board id, which is hashed from
 * the same type id.
 */
export function bootloaderOf({ id }: DeviceTypeDto): BootloaderVersionDto {
  return { id: derivedId(`bootloader ${id}`), deviceTypeId: id, version: { major: 1, minor: 4, release: 3 } };
}

/** The released firmware of a device type, oldest first. */
export function releasesOf(type: DeviceTypeDto): FirmwareVersionDto[] {
  const { id } = lineOf(type);
  return firmwareVersions.filter((version) => version.firmwareClassId === id && version.releaseForCustomer);
}

export const pcbTypes = deviceTypes.map(pcbTypeOf);
export const bootloaderVersions = deviceTypes.map(bootloaderOf);
