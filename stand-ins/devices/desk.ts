import { EventEmitter } from 'node:events';
import { join } from 'node:path';
import { historyDaysOf, type ProjectName } from '../demo/project/project-sizes';
import { PRODUCT_IDS } from '../driver/protocol';
import { type AirLink, type DeviceName, isDeviceName, roster } from './roster';
import { SimulatedDevice } from './simulated-device';
import { Wire } from './wire';

const VENDOR_ID = 0x274e;

export type AdapterState = 'absent' | 'off' | 'on';

export interface Cable {
  wire: Wire;
  vendorId: number;
  productId: number;
  serialNumber: string;
  /** New with each plugging. */
  address: number;
}

export interface DeskOptions {
  /** The devices hold what this project's cloud knows of them. Default: "small". */
  project?: ProjectName;
  /** Where they keep their memories. Without one these are forgotten at the end. */
  folder?: string;
}

/** The simulated devices, and how each of them can be reached just now. */
export class Desk {
  /** "air" is raised when a device's range or the adapter's state has changed. */
  readonly events = new EventEmitter<{ plugged: [Cable]; unplugged: [Cable]; air: [] }>();
  readonly cables = new Map<DeviceName, Cable>();
  adapter: AdapterState = 'absent';
  private readonly devices = new Map<DeviceName, SimulatedDevice>();
  private lastAddress = 0;

  constructor(private readonly options: DeskOptions = {}) {}

  device(name: DeviceName): SimulatedDevice {
    if (!isDeviceName(name)) throw new Error(`The device is one of ${Object.keys(roster).join(', ')}.`);
    const { project = 'small', folder } = this.options;
    const device =
      this.devices.get(name) ??
      new SimulatedDevice(roster[name], {
        historyDays: historyDaysOf[project],
        file: folder && join(folder, `${name}.json`),
        reachableOver: (link) => this.reachableOver(link),
      });
    this.devices.set(name, device);
    return device;
  }

  reachableOver(link: AirLink): SimulatedDevice[] {
    if (link === 'adapter' && this.adapter !== 'on') return [];
    return Object.keys(roster)
      .filter(isDeviceName)
      .map((name) => this.device(name))
      .filter(({ inRange, hasMagnet }) => inRange.has(link) && !(link === 'radio' && hasMagnet));
  }

  plug(name: DeviceName): void {
    const device = this.device(name);
    const { product, id } = device.plan;
    if (!product) throw new Error(`The ${name} has no USB socket.`);
    if (this.cables.has(name)) return;
    const cable: Cable = {
      wire: new Wire(device, true),
      vendorId: VENDOR_ID,
      productId: PRODUCT_IDS[product],
      serialNumber: String(id).padStart(8, '0'),
      address: ++this.lastAddress,
    };
    this.cables.set(name, cable);
    this.events.emit('plugged', cable);
  }

  unplug(name: DeviceName): void {
    const cable = this.cables.get(name);
    if (!cable) return;
    this.cables.delete(name);
    cable.wire.cut();
    this.events.emit('unplugged', cable);
  }

  /** Unplugs everything, takes the adapter away and brings fresh devices. */
  clear(): void {
    for (const name of this.cables.keys()) this.unplug(name);
    this.adapter = 'absent';
    this.devices.clear();
    this.events.emit('air');
  }
}
