import type { DeviceConnection, DeviceReference } from '#common/records/devices/connection';
import type { AvailableDataEntry } from '#common/records/devices/device-data';

export const isSameReference = (first: DeviceReference, second: DeviceReference): boolean =>
  first.deviceId === second.deviceId && first.deviceType?.id === second.deviceType?.id;

const isMortality = ({ type }: AvailableDataEntry) => type === 'MORTALITY';

/** A device that is reached over several links has a record on each. What is learned about it goes to all of them. */
export class LiveRecords {
  /** What the links list. Whoever starts them sets this, because their managers build on the code that learns. */
  static listed: () => DeviceConnection[] = () => [];
  /** Has the device read over a link that still reaches it, and answers whether there is one. Set like the above. */
  static readAnew: (device: DeviceReference) => Promise<boolean> = () => Promise.resolve(false);

  /** Notes facts about the device of a record, which may have left its link or not been listed yet. */
  static learn(connection: DeviceConnection, facts: Partial<DeviceConnection>): void {
    for (const record of [connection, ...LiveRecords.of(connection)]) Object.assign(record, facts);
  }

  /** Passes on all that a device has just told. How it is reached stays the link's own. */
  static learnAll(fresh: DeviceConnection): void {
    for (const record of LiveRecords.of(fresh)) {
      const { type, isBluetoothLost, availableData: former = [] } = record;
      const { availableData: told = [] } = fresh;
      // The radio neither offers mortality events nor tells of them.
      const mortality = type === 'UHF' ? [] : [...told, ...former].filter(isMortality).slice(0, 1);
      const availableData = [...told.filter((entry) => !isMortality(entry)), ...mortality];
      Object.assign(record, fresh, { type, isBluetoothLost, availableData });
    }
  }

  /** The records of the links that have read the device. */
  private static of(connection: DeviceConnection): DeviceConnection[] {
    return LiveRecords.listed().filter((record) => !record.isNotLoaded && isSameReference(record, connection));
  }
}
