import type { DeviceConnection, DeviceReference } from '#common/records/devices/connection';

export const isSameReference = (first: DeviceReference, second: DeviceReference): boolean =>
  first.deviceId === second.deviceId && first.deviceType?.id === second.deviceType?.id;

/** A device that is reached over several links has a record on each. What is learned about it goes to all of them. */
export class LiveRecords {
  /** What the links list. Whoever starts them sets this, because their managers build on the code that learns. */
  static listed: () => DeviceConnection[] = () => [];

  /** Notes facts about the device of a record, which may have left its link or not been listed yet. */
  static learn(connection: DeviceConnection, facts: Partial<DeviceConnection>): void {
    for (const record of [connection, ...LiveRecords.of(connection)]) Object.assign(record, facts);
  }

  /** Passes on all that a device has just told. How it is reached, and which data that way offers, is the link's own. */
  static learnAll(fresh: DeviceConnection): void {
    for (const record of LiveRecords.of(fresh)) {
      const { type, isBluetoothLost, availableData } = record;
      const amounts = availableData?.map(
        (entry) => fresh.availableData?.find((told) => told.type === entry.type) ?? entry,
      );
      Object.assign(record, fresh, { type, isBluetoothLost, availableData: amounts ?? fresh.availableData });
    }
  }

  /** The records of the links that have read the device. */
  private static of(connection: DeviceConnection): DeviceConnection[] {
    return LiveRecords.listed().filter((record) => !record.isNotLoaded && isSameReference(record, connection));
  }
}
