import type { PRODUCT_IDS } from '../driver/protocol';

/** Reached through the Bluetooth stick, the radio stick or the computer's own adapter. */
export type AirLink = 'stick' | 'radio' | 'adapter';

export interface DevicePlan {
  id: number;
  /** The name of a device type of the catalogue. */
  type: string;
  /** What it is on a USB cable; absent when it has no socket. */
  product?: keyof typeof PRODUCT_IDS;
  /** The links in whose range it lies at first. */
  inRange?: AirLink[];
  hasOnlyBootloader?: boolean;
}

const plans = {
  collar: { id: 41001, type: 'Orbeth Alder Iridium', product: 'OrbethCollar' },
  secondCollar: { id: 41003, type: 'Orbeth Alder Globalstar', product: 'OrbethCollar', inRange: ['radio'] },
  bootloaderCollar: { id: 41004, type: 'Orbeth Alder GSM', product: 'OrbethCollar', hasOnlyBootloader: true },
  unsharedCollar: { id: 41006, type: 'Orbeth Alder Iridium', product: 'OrbethCollar' },
  bluetoothCollar: { id: 41002, type: 'Orbeth Birch Iridium', inRange: ['stick', 'adapter'] },
  colleaguesCollar: { id: 41005, type: 'Orbeth Birch Iridium', inRange: ['stick'] },
  radioCollar: { id: 41021, type: 'Orbeth Cedar UHF', inRange: ['radio'] },
  terminal: { id: 901, type: 'Handheld Terminal', product: 'Handheld_Terminal' },
  releaseTransmitter: { id: 902, type: 'Release Transmitter', product: 'Release_Transmitter' },
  unsupported: { id: 903, type: 'Handheld Terminal', product: 'Programming_Adapter' },
  bluetoothStick: { id: 701, type: 'Bluetooth Stick', product: 'Bluetooth_Stick' },
  secondBluetoothStick: { id: 702, type: 'Bluetooth Stick', product: 'Bluetooth_Stick' },
  radioStick: { id: 711, type: 'RF Remote Stick', product: 'RF_Remote_Stick' },
} satisfies Record<string, DevicePlan>;

export type DeviceName = keyof typeof plans;

/** The devices on the desk. The collars are those of the demo project. */
export const roster: Record<DeviceName, DevicePlan> = plans;

export const isDeviceName = (name: string): name is DeviceName => Object.hasOwn(roster, name);

/** The link that a stick serves. */
export function linkOf({ product }: DevicePlan): AirLink | undefined {
  if (product === 'Bluetooth_Stick') return 'stick';
  return product === 'RF_Remote_Stick' ? 'radio' : undefined;
}
