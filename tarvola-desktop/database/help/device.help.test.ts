/*
 * Pins down how device kinds, their words and their id pools convert into one another, including
 * the fallback to a collar, and that a schedule id can be taken apart again.
 */
import { expect, test } from 'vitest';
import { TrapEntity } from '../entities/devices/trap.entity';
import { DeviceHelp } from './device.help';
import { ItemHelp } from './item.help';
import { ScheduleHelp } from '#common/schedule-help';

test('the device kinds lead the item kinds, each with its own id pool', () => {
  // A new device kind has to be added in the same place in both lists, and the 8 adjusted.
  expect(DeviceHelp.all()).toEqual(ItemHelp.all().slice(0, 8));
  expect(DeviceHelp.all().map((kind) => DeviceHelp.fromIdPool(DeviceHelp.toIdPool(kind)))).toEqual(DeviceHelp.all());
  expect(DeviceHelp.fromIdPool('TRAP_TRANSMITTER')).toBe(TrapEntity);
});

test('what is no device has no class, and counts as a collar where a word is needed', () => {
  // 'TRAP' is an item word in capitals, not a pool; the trap's pool is 'TRAP_TRANSMITTER'.
  expect([DeviceHelp.fromIdPool('TRAP'), DeviceHelp.fromString('animal')]).toEqual([undefined, undefined]);
  expect([DeviceHelp.idPoolToDeviceItem('TRAP'), DeviceHelp.toString('animal')]).toEqual(['collar', 'collar']);
});

test('a schedule id reads back', () => {
  const parts = { collarId: 12, scheduleType: 'EXTERNAL_SENSOR_RECEIVER', userDefined: false } as const;
  expect(ScheduleHelp.fromId(ScheduleHelp.toId(parts.scheduleType, 12, false))).toEqual(parts);
});
