/*
 * Finds the port that leads to a wanted device. The shell's hardware records become ports, each
 * port is asked for its identity, and targets are compared with the answers. Ports and identities
 * are kept between calls, so a repeated listing asks only devices that are new or failed to
 * answer. Devices heard by the computer's own Bluetooth adapter skip this: their records already
 * tell who they are.
 */
import type { Imports } from '#desktop/hardwareInterop/contract/driver-module';
import type { DeviceContext, DeviceTarget, HardwareDevice } from '#desktop/hardwareInterop/contract/records';
import { DriverFailure } from './failure';
import { Port } from './port';
import { PRODUCT_IDS } from './protocol';

export type StickKind = 'Bluetooth_Stick' | 'RF_Remote_Stick';

interface Identified {
  port: Port;
  context: DeviceContext;
}

export function productTypeOf(productId: number): string | undefined {
  return Object.entries(PRODUCT_IDS).find(([, id]) => id === productId)?.[0];
}

/** Whether the device is all that the target says of it. */
export function matches({ deviceID, category }: DeviceTarget, context: DeviceContext): boolean {
  // What the target leaves out counts as equal, so an empty target matches any device. Categories
  // are arrays and are compared as text: [1, 7] becomes '1,7'.
  return (
    (deviceID ?? context.deviceID) === context.deviceID &&
    String(category ?? context.category) === String(context.category)
  );
}

/** Knows which device is at which port. */
export class Discovery {
  /**
   * Keyed by the whole hardware record as JSON. The same record leads to the same `Port`, which
   * keeps state such as `isLent` across listings; a change in any field makes a new one.
   */
  private readonly ports = new Map<string, Port>();
  /** A device is asked who it is only once, so that a listing does not disturb its work. */
  private readonly identities = new Map<Port, Promise<DeviceContext>>();

  constructor(private readonly shell: Imports) {}

  /**
   * Every device is asked again at the next listing. The ports stay, as they may be in use.
   */
  restart(): void {
    this.identities.clear();
  }

  async hardware(): Promise<HardwareDevice[]> {
    const devices: HardwareDevice[] = JSON.parse(await this.shell.GetConnectedDevices());
    return devices.map((device) => ({ ...device, productType: productTypeOf(device.productID) }));
  }

  /** Those on a cable, then those that the own adapter hears. */
  async devices(): Promise<DeviceContext[]> {
    const cabled = await this.identified();
    const heard: HardwareDevice[] = JSON.parse(this.shell.GetFoundBleDevices());
    // In these records `productID` is the device's id and `vendorID` the second part of its
    // category: 41002 and 7 become device 41002 of category [1, 7].
    return [
      ...cabled.map(({ context }) => context),
      ...heard.map(({ productID, vendorID }): DeviceContext => ({
        deviceID: productID,
        category: [1, vendorID],
        commType: 'nBLE',
      })),
    ];
  }

  /**
   * The first match wins, so a target that names nothing gets the first device that could be
   * identified.
   */
  async cabled(target: DeviceTarget): Promise<Port> {
    const found = (await this.identified()).find(({ context }) => matches(target, context));
    if (!found) throw new DriverFailure('notConnected');
    return found.port;
  }

  /** At least one. */
  async sticks(kind: StickKind, deviceID?: number): Promise<Port[]> {
    const found = (await this.identified()).filter(
      ({ port, context }) => port.hardware.productType === kind && matches({ deviceID }, context),
    );
    if (found.length === 0) throw new DriverFailure('stickGone');
    return found.map(({ port }) => port);
  }

  async onOwnAdapter({ deviceID = 0 }: DeviceTarget): Promise<Port> {
    const record = await this.shell.ConnectBleDevice(deviceID);
    if (!record) throw new DriverFailure('absent');
    return this.portOf(JSON.parse(record));
  }

  private portOf(hardware: HardwareDevice): Port {
    const key = JSON.stringify(hardware);
    const port = this.ports.get(key) ?? new Port(this.shell, hardware);
    this.ports.set(key, port);
    return port;
  }

  private async identified(): Promise<Identified[]> {
    // Hardware with an unknown product id and programming adapters are never asked who they are.
    const ports = (await this.hardware())
      .filter(({ productType }) => productType && productType !== 'Programming_Adapter')
      .map((hardware) => this.portOf(hardware));
    // Forgets devices that are gone, so that whatever appears at the same port later is asked
    // afresh.
    for (const port of this.identities.keys()) {
      if (!ports.includes(port)) this.identities.delete(port);
    }
    // A device that fails to answer is left out, and does not spoil the listing of the others.
    const answers = await Promise.allSettled(ports.map((port) => this.identify(port)));
    return answers.flatMap((answer) => (answer.status === 'fulfilled' ? [answer.value] : []));
  }

  private async identify(port: Port): Promise<Identified> {
    // The promise is stored before it settles, so overlapping listings share one question.
    const identity = this.identities.get(port) ?? port.use(() => port.asker()('identify'));
    this.identities.set(port, identity);
    try {
      return { port, context: { ...(await identity), commType: port.hardware.commType } };
    } catch (error) {
      // A failure is not kept, so the next listing tries again.
      this.identities.delete(port);
      throw error;
    }
  }
}
