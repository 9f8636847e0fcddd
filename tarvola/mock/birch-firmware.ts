/*
 * Builds a mock firmware catalogue as a list of records, one for each version number in a plain
 * text table. Dates, feature changes and changelogs stand in side tables keyed by the version's
 * text, and the mapping at the end joins them to the list. Ids and checksums are computed from a
 * version's place in the list, so the order of the table is data, not layout. A side-table key
 * that is not in the list is ignored without an error.
 */
import type { FirmwareVersionDto } from '#common/records/catalogue/firmware';
import type { DeviceFeature } from '#common/records/enumerations/catalogue';
import { versionOf } from './firmware';

/**
 * The undefined in the value type makes the compiler ask for a fallback or a check where a table
 * does not name a version.
 */
type ByVersion<Value> = Record<string, Value | undefined>;

export const birchFirmwareClassId = '655f2cdd71d82c7571f2eadf';

/**
 * The trim comes before the split because the line breaks at both ends would otherwise yield an
 * empty first and last version.
 */
const versions = `
  3.1.3 3.1.1 3.0.17 3.0.15 3.0.13 3.0.11 3.0.10 3.0.7 3.0.6 3.0.0 2.5.4 2.5.3 2.4.22 2.4.21 2.4.18
  2.4.17 2.4.16 2.4.15 2.4.14 2.4.12 2.4.7 2.4.4 2.4.1 2.3.9 2.3.7 2.3.2 2.3.1 2.2.2 2.1.3 2.1.2
  2.1.1 1.9.1 1.9.0 1.8.3 1.8.2 1.8.0 1.7.9 1.7.7 1.7.6 1.7.5 1.7.0 1.6.8 1.6.6 1.6.4 1.6.2
  1.6.1 1.6.0 1.5.22 1.5.21 1.5.18 1.5.16 1.5.15 1.5.13 1.5.12 1.5.8 1.5.7 1.5.5 1.5.4 1.5.3 1.5.2
  1.4.17 1.4.16 1.4.15 1.4.14 1.4.13 1.4.12 1.4.11 1.4.10 1.4.9 1.4.6 1.2.33 1.2.31 1.2.30 1.2.28 1.2.24
  1.2.23 1.2.22 1.2.20 1.2.18 1.2.12 1.2.11 1.2.9 1.2.8 1.2.7 1.2.6 1.2.4 1.2.1 1.1.24 1.1.23 1.1.22
  1.1.21 1.1.20 1.1.19 1.1.18 1.1.17 1.1.16 1.1.15 1.1.11 1.1.10 1.1.9 1.1.4
`
  .trim()
  .split(/\s+/);

/**
 * The dates do not follow the version order: 3.0.17 is dated about nine minutes after 3.1.1, so
 * sorting by date would not give the list's order.
 */
const releaseDates: ByVersion<string> = {
  '3.1.3': '2026-03-27T11:37:17.423Z',
  '3.1.1': '2026-01-06T14:32:41.382Z',
  '3.0.17': '2026-01-06T14:41:55.197Z',
  '3.0.15': '2026-01-06T14:42:07.272Z',
  '3.0.13': '2026-01-06T14:41:45.768Z',
  '3.0.11': '2026-01-06T14:42:23.311Z',
  '3.0.10': '2026-01-06T14:42:36.977Z',
  '2.5.4': '2025-07-09T13:39:33.829Z',
};

/**
 * Entries are changes, not full sets. BROKEN_SCHEDULE_PERIOD_LENGTH, for example, comes with 3.0.0
 * and goes with 3.0.17.
 */
const addedFeatures: ByVersion<DeviceFeature[]> = {
  '3.0.0': ['SHORT_HEADER_MESSAGE_FORMAT', 'BROKEN_SCHEDULE_PERIOD_LENGTH', 'BROKEN_USER_PARAMETER_VIA_REMOTE_COMMAND'],
  '2.4.1': ['ONLY_POSITION_SHORT_HEADER_MESSAGE_FORMAT'],
  '1.9.0': ['REMOTE_COMMAND_SET_LONG_PARAMETER'],
};

const removedFeatures: ByVersion<DeviceFeature[]> = {
  '3.1.1': ['BROKEN_USER_PARAMETER_VIA_REMOTE_COMMAND'],
  '3.0.17': ['BROKEN_SCHEDULE_PERIOD_LENGTH'],
  '2.4.4': ['ONLY_POSITION_SHORT_HEADER_MESSAGE_FORMAT'],
};

const changelogLines: ByVersion<string[]> = {
  '3.1.1': [
    '- BUGFIX: User parameters that arrive in a remote command are now stored and applied at once.',
    '- BUGFIX: The answer to a remote command reports the value that was saved.',
    '',
  ],
  '3.0.17': [
    '- BUGFIX: Schedules whose period is not a whole number of days now keep that period; before, they started all over again at midnight of the next day',
  ],
  '3.0.15': [
    '- BUGFIX: A download over Bluetooth resumes after a short loss of the link instead of starting from the first byte.',
  ],
  '3.0.13': ['- BUGFIX: The mortality beacon returns to its normal pattern as soon as the collar is moved again.'],
  '3.0.11': [
    '- BUGFIX: The state ‘Active’ survives a change of battery, so the collar need not be activated again in the field.',
    '- BUGFIX: The state ‘Inactive’ stops the beacon at once instead of at the end of the sequence that is currently open.',
  ],
  '3.0.10': [
    '- BUGFIX: The clock is set from the first valid fix after a restart.',
    '- BUGFIX: Messages that would hold no position are not sent out',
  ],
  '3.0.7': ['- BUGFIX: The signal quality is also logged for those satellite sessions that end without a transfer.'],
  '3.0.6': ['- Modified: The modem waits longer for a satellite before it gives up on sending the message.'],
  '2.5.4': [
    'REVISED: The collar draws less current while it is asleep.',
    'BUGFIX: The activity values of the interval at midnight are saved.',
    'BUGFIX: The skip count carries on after a firmware restart.',
    '',
  ],
  '2.5.3': [
    'BUGFIX: The beacon returns to its configured pattern after a reboot.',
    'REVISED: The receiver starts faster when its last fix is less than two hours old.',
    'ADDED: Status messages carry the temperature of the collar.',
    'REVISED: Stored messages are sent in the order in which they were recorded.',
    'MODIFIED: The default time allowed for a fix is three minutes.',
    'ADDED: Every reset is written to the log together with its cause.',
    'ADDED: The transmit power of the ID tag can be set by the user.',
    '',
  ],
};

/** Newest first. The older a version, the less the catalogue knows of it. */
export const birchFirmwareVersions = versions.map((version, position): FirmwareVersionDto => {
  // The serial counts from the old end: of 101 versions, 3.1.3 at position 0 gets 101, in hex
  // '0065', and 1.1.4 gets '0001'. A version added in front leaves the existing ids alone, while
  // one inserted further down shifts the id of each newer version.
  const serial = (versions.length - position).toString(16).padStart(4, '0');
  // The index is 32, so positions 0 to 32 carry both feature lists, empty where nothing changed.
  // If 1.9.0 were taken out of the table, indexOf would give -1 and no record would have them.
  const hasFeatures = position <= versions.indexOf('1.9.0');
  const hasImage = position <= versions.indexOf('2.4.4') && version !== '2.4.7';
  // Spreading false or undefined adds nothing, so a piece that is not known leaves no key behind.
  return {
    id: `655f2cde71d82c7571f3${serial}`,
    version: versionOf(version),
    ...(hasFeatures && {
      addedDeviceFeatures: addedFeatures[version] ?? [],
      removedDeviceFeatures: removedFeatures[version] ?? [],
    }),
    ...(hasImage && { binarySize: version === '3.0.17' ? 508_032 : 507_904, binaryChecksum: serial.repeat(8) }),
    firmwareClassId: birchFirmwareClassId,
    ...(releaseDates[version] && { releaseDate: releaseDates[version] }),
    ...(changelogLines[version] && { officialChangelog: changelogLines[version].join('\n') }),
  };
});
