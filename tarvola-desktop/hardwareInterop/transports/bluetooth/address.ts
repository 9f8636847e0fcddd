// The devices form their Bluetooth address from their identity: two bytes of type, then four bytes of id.
import type { DeviceContext, DeviceTarget } from '../../contract/records';

export const COLLAR_CLASS = 1;

const allowedDeviceTypes = [10, 11, 12, 13, 16, 17, 22, 25, 33, 34, 35, 36, 48, 50];
const maxQuillmarkDeviceId = 100_000_000;

export function hexToDevice(address: string): DeviceContext | undefined {
  const pairs = address.split(':');
  if (pairs.length !== 6) return undefined;
  // 00:0A:00:00:30:39 gives type 0x000A, which is 10, and id 0x00003039, which is 12345.
  const [type, deviceID] = [pairs.slice(0, 2), pairs.slice(2)].map((part) => Number(`0x${part.join('')}`));
  // Written as a negation so that NaN from digits that are not hexadecimal is refused too. The
  // limit itself is outside: 99,999,999 passes, 100,000,000 does not.
  if (!allowedDeviceTypes.includes(type) || !(deviceID < maxQuillmarkDeviceId)) return undefined;
  return { deviceID, category: [COLLAR_CLASS, type], commType: 'nBLE' };
}

export function deviceToHex({ deviceID, category }: DeviceTarget): string | undefined {
  if (!deviceID || !category) return undefined;
  // Four and eight padded digits make the six pairs: type 10 and id 41002 become 000a0000a02a.
  const digits = category[1].toString(16).padStart(4, '0') + deviceID.toString(16).padStart(8, '0');
  return digits.toUpperCase().match(/../g)?.join(':');
}

export const isQuillmarkDevice = (address: string) => hexToDevice(address) !== undefined;
