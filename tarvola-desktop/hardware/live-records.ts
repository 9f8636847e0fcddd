import type { DeviceConnection, DeviceReference } from '#common/records/devices/connection';
import type { AvailableDataEntry } from '#common/records/devices/device-data';

export const isSameReference = (first: DeviceReference, second: DeviceReference): boolean =>
  first.deviceId === second.deviceId && first.deviceType?.id === second.deviceType?.id;

const isMortality = ({ type }: AvailableDataEntry) => type === 'MORTALITY';

/** A device that is reached over several links has a record on each. What is learned about it goes to all of them. */
export class LiveRecords {
  /** All that were read and are still in use. A link lists its own only when the cloud has heard of it. */
  private static records: WeakRef<DeviceConnection>[] = [];

  /** Notes facts about the device of a record. One that is still being read passes nothing on until it is complete. */
  static learn(connection: DeviceConnection, facts: Partial<DeviceConnection>): void {
    const records = LiveRecords.of(connection);
    for (const record of records.includes(connection) ? records : [connection]) Object.assign(record, facts);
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
    LiveRecords.records = [...LiveRecords.records.filter((record) => record.deref()), new WeakRef(fresh)];
  }

  private static of(connection: DeviceConnection): DeviceConnection[] {
    const records = LiveRecords.records.flatMap((record) => record.deref() ?? []);
    return records.filter((record) => isSameReference(record, connection));
  }
}
