import type { DeviceReference } from '#common/records/devices/connection';
import { Lock } from '#desktop/support/waiting';

const keyOf = ({ deviceId, deviceType }: DeviceReference) => `${deviceId} ${deviceType?.id}`;

/**
 * The order in which things happen to a device, over whichever of its links. What was read before a change says nothing
 * about what the device holds since. So a reading counts only if no change has come after its beginning, and what is
 * learned is noted one piece at a time.
 */
export class DeviceOrder {
  private static readonly notes = new Lock();
  private static readonly lastChanges = new Map<string, number>();
  /** Those that have failed a change, which they may have taken all the same, and were not read since. */
  private static readonly doubted = new Set<string>();
  private static changes = 0;

  /** Notes a change that the device has taken, or may have taken. */
  static change<Result>(device: DeviceReference, note?: () => Promise<Result>): Promise<Result | undefined> {
    return DeviceOrder.notes.run(() => {
      DeviceOrder.lastChanges.set(keyOf(device), ++DeviceOrder.changes);
      return note?.();
    });
  }

  /** Notes that a device may hold something else than is known of it, until it is read again. */
  static async doubt(device: DeviceReference): Promise<void> {
    await DeviceOrder.change(device, async () => DeviceOrder.doubted.add(keyOf(device)));
  }

  static isDoubted(device: DeviceReference): boolean {
    return DeviceOrder.doubted.has(keyOf(device));
  }

  /** Begins a reading. The answered function notes it, or yields nothing when a change has come in between. */
  static read() {
    const { changes } = DeviceOrder;
    return <Result>(device: DeviceReference, note: () => Promise<Result>): Promise<Result | undefined> =>
      DeviceOrder.notes.run(async () => {
        if ((DeviceOrder.lastChanges.get(keyOf(device)) ?? 0) > changes) return undefined;
        const noted = await note();
        DeviceOrder.doubted.delete(keyOf(device));
        return noted;
      });
  }
}
