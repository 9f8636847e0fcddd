/*
 * Answers which devices there are and lends out ports for direct communication. Listings come from
 * the shared discovery, or from a stick that is asked what lies in its range. A lent port is
 * remembered under the id of the call that opened it, and closing has to name that same id.
 */
import type { DriverExports } from '#desktop/hardwareInterop/contract/driver-module';
import type { DeviceReference } from '#desktop/hardwareInterop/contract/records';
import { productTypeOf } from '../discovery';
import { DriverFailure } from '../failure';
import type { Port } from '../port';
import type { Runtime } from '../runtime';

const HELLO_POLL = 200;

export async function listDevices({ discovery }: Runtime): Promise<DeviceReference[]> {
  return (await discovery.devices()).map((deviceContext) => ({ deviceContext }));
}

export function devicesExport(runtime: Runtime): DriverExports['DevicesExport'] {
  const { discovery } = runtime;
  /** By call id. */
  const lent = new Map<number, Port>();

  // Depth 0 gives the hardware records without asking the devices anything; other depths list
  // devices by their identities.
  return {
    DeviceList: runtime.operation((_call, depth) => (depth === 0 ? discovery.hardware() : listDevices(runtime))),
    IdentifyProduct: (_vendorId, productId) => productTypeOf(productId) ?? '',
    SubscribeTopic: (topic) => runtime.log(`Events of the topic ${topic} are always sent.`),

    GetBLEDeviceList: runtime.operation(async ({ target }) => {
      // The target's id is that of the stick here, not of a collar behind it.
      const [stick] = await discovery.sticks('Bluetooth_Stick', target.deviceID);
      const devices = await stick.use(() => stick.asker()('listInRange'));
      return devices.map((device) => ({ deviceContext: { ...device, commType: 'BLE' } }));
    }),

    ListenHelloPackets: runtime.operation(async ({ target, notify, checkpoint }) => {
      // The stick stays in use until the call is ended, and a device is reported again in every
      // round in which it is in range.
      const [stick] = await discovery.sticks('RF_Remote_Stick', target.deviceID);
      await stick.use(async () => {
        for (;;) {
          for (const device of await stick.asker()('listInRange'))
            notify('ListenHelloPackets', { ...device, commType: 'UHF' });
          await checkpoint(HELLO_POLL);
        }
      });
    }),

    OpenCommunication: runtime.operation(async ({ target, callID }) => {
      const port = await discovery.cabled(target);
      await port.open();
      // Nothing is awaited between this check and setting the flag, so two overlapping calls
      // cannot both get the port. The one that comes second undoes its own opening before it
      // fails.
      if (port.isLent) {
        await port.close();
        throw new DriverFailure('busy');
      }
      port.isLent = true;
      lent.set(callID, port);
      return { data: JSON.stringify(port.hardware) };
    }),

    CloseCommunication: runtime.operation(async ({ callID }) => {
      // Closing an unknown or already closed call does nothing. The entry is removed before the
      // wait, so a repeated close finds none.
      const port = lent.get(callID);
      if (!port) return;
      lent.delete(callID);
      port.isLent = false;
      await port.close();
    }),
  };
}
