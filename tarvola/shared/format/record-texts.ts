/*
 * Turns the fields of device and animal records into display texts. Missing input mostly gives
 * empty text, while a few functions return undefined so that callers can tell the absence apart.
 */
import type { Maybe } from '#common/maybe';
import { capitalizeFirstLetter } from '#common/text';

/**
 * Only true booleans get a word; null and undefined give the empty text instead of passing for
 * false.
 */
const flag = (whenTrue: string, whenFalse: string) => (value: Maybe<boolean>) => {
  if (typeof value !== 'boolean') return '';
  return value ? whenTrue : whenFalse;
};

/** `acquisitionTime` becomes "Acquisition Time". */
function camelCase(name: Maybe<string>): string {
  // A space goes in only where a small letter meets a capital, so a run of capitals stays
  // together: "gpsID" is split into "gps" and "ID".
  return capitalizeFirstLetter((name ?? '').replace(/([a-z])([A-Z])/g, '$1 $2'));
}

type ActivityField = 'activity1' | 'activity2' | 'activity3';
const activityFields: Partial<Record<string, ActivityField>> = {
  CHANNEL_1: 'activity1',
  CHANNEL_2: 'activity2',
  CHANNEL_3: 'activity3',
};

export const recordTexts = {
  camelCase,
  headerName: camelCase,
  alive: flag('Alive', 'Dead'),
  expelled: flag('Expelled', 'Implanted'),
  // Numbers are converted first because flag answers anything but a boolean with empty text. Null
  // skips the conversion, which would make it "Not received".
  received: (value: Maybe<boolean | number>) =>
    flag('Received', 'Not received')(value == null ? value : Boolean(value)),
  species: (species: Maybe<{ english?: Maybe<string>; latin?: Maybe<string> }>) =>
    species?.english || species?.latin || '',

  trimString(text: Maybe<string>, limit = 18): string {
    // The limit does not count the dots: "abcdef" with a limit of 3 gives "abc...", six characters
    // long.
    return text && text.length > limit ? `${text.slice(0, limit)}...` : (text ?? '');
  },

  mitHeartRateToMortalityStatus(heartRate: Maybe<number>): 'MORTALITY' | 'ALIVE' | undefined {
    // A missing rate says nothing about the animal, so it must not be mixed up with a measured 0.
    if (heartRate == null) return undefined;
    return heartRate === 0 ? 'MORTALITY' : 'ALIVE';
  },

  connectionType(type: string, lost?: Maybe<boolean>): string {
    if (type !== 'BLUETOOTH' && type !== 'NATIVE_BLUETOOTH') return type;
    return lost ? 'Bluetooth (lost)' : 'Bluetooth';
  },

  deviceCommand(command: Maybe<{ deviceCommandType?: Maybe<string>; data?: unknown }>): string | undefined {
    if (!command) return undefined;
    const type = command.deviceCommandType;
    const isRelease = type === 'DROP_OFF_RELEASE' || type === 'DROP_OFF_RELEASE_LONG';
    return `${isRelease ? 'Drop Off Release' : type}: ${command.data ?? ''}`;
  },

  version(
    record: Maybe<{ version?: Maybe<{ major?: Maybe<number>; minor?: Maybe<number>; release?: Maybe<number> }> }>,
  ): string {
    const version = record?.version;
    // A missing part leaves its place empty, as join does for null: 1, null and 3 give "1..3".
    return version ? [version.major, version.minor, version.release].join('.') : '';
  },

  /** The activity along an axis, from the channel that this type of device measures it on. */
  activityOrientation<Axis extends string>(
    activity: Partial<Record<ActivityField, Maybe<number>>>,
    deviceType: Maybe<{ deviceTypeActivityChannelOrientations?: Maybe<Partial<Record<NoInfer<Axis>, Maybe<string>>>> }>,
    axis: Axis,
  ): number | '' {
    // The lookup runs from axis to channel to field: x set to CHANNEL_2 reads activity2. An axis
    // without a channel looks up the empty text, which finds no field.
    const field = activityFields[deviceType?.deviceTypeActivityChannelOrientations?.[axis] ?? ''];
    // A measured activity of 0 survives, since ?? replaces only null and undefined.
    return (field && activity[field]) ?? '';
  },
};
