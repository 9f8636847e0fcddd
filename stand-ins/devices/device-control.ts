/*
 * Carries a test's wishes to the simulated devices of one desk. Edits to a device's memory go
 * through `change`, which saves them, while delay, magnet and faults are set on the device itself.
 * Changes of range or adapter go through `announce`, so that a test can await their effects.
 * `inspect` goes the other way and renders the memory readable.
 */
import type { DeviceRecord, DriverMotionType, DriverRecordType } from '#desktop/hardwareInterop/contract/records';
import type { ParameterValues } from '../demo/devices';
import type { Recording } from '../motion/recording';
import type { AdapterState, Desk } from './desk';
import type { Fault } from './faults';
import { currentParameters } from './firmware/bootloader-commands';
import type { Memory } from './firmware/memory';
import { displayValue, keyOf, withValues } from './firmware/parameter-items';
import type { AirLink, DeviceName } from './roster';

type For<Fields> = Fields & { device: DeviceName };
type FlashRuns = For<{ type: DriverMotionType; runs: Recording['runs'] }>;

/** What a test can do to the simulated devices. `onAirChange` is awaited after a change of range or adapter. */
export function createDeviceControl(desk: Desk, onAirChange?: () => Promise<void>) {
  // The edit works on the live memory and is saved afterwards. An edit that throws is not saved.
  function change(name: DeviceName, edit: (memory: Memory) => unknown): void {
    edit(desk.device(name).memory);
    desk.device(name).save();
  }

  // The listeners of "air" run synchronously before `onAirChange` is called, so the callback can
  // build on what they did.
  async function announce(): Promise<void> {
    desk.events.emit('air');
    await onAirChange?.();
  }

  return {
    plug: (device: DeviceName) => desk.plug(device),
    unplug: (device: DeviceName) => desk.unplug(device),

    setRange({ device, link, inRange }: For<{ link: AirLink; inRange: boolean }>) {
      desk.device(device).inRange[inRange ? 'add' : 'delete'](link);
      return announce();
    },

    setAdapter(state: AdapterState) {
      desk.adapter = state;
      return announce();
    },

    // Takes effect when `reachableOver` is next asked: it leaves out a device with a magnet for
    // the link "radio".
    setMagnet: ({ device, isOn }: For<{ isOn: boolean }>) => void (desk.device(device).hasMagnet = isOn),
    setDelay: ({ device, milliseconds }: For<{ milliseconds: number }>) =>
      void (desk.device(device).delay = milliseconds),
    // The rest pattern makes a new object, so `strikingFault`, which counts `after` and `times`
    // down in place, leaves the test's own fault as it was. With `after: 2` two commands pass and
    // the third is struck.
    addFault: ({ device, ...fault }: For<Fault>) => void desk.device(device).faults.push(fault),
    clearFaults: (device: DeviceName) => void (desk.device(device).faults = []),

    // Replaces an earlier skew rather than adding to it; 90 seconds become 90,000 ms ahead.
    skewClock: ({ device, seconds }: For<{ seconds: number }>) =>
      change(device, (memory) => (memory.clockSkew = seconds * 1000)),

    /** Display values by "<subsystem>:<parameter>"; a user value's subsystem is 128 higher. */
    setParameters: ({ device, values }: For<{ values: ParameterValues }>) =>
      change(device, (memory) => (memory.parameters = withValues(memory.parameters, values))),

    addRecords: ({ device, type, records }: For<{ type: DriverRecordType; records: DeviceRecord[] }>) =>
      change(device, (memory) => (memory.records[type] = [...(memory.records[type] ?? []), ...records])),

    /** No runs erase it. */
    setFlash: ({ device, type, runs }: FlashRuns) => change(device, ({ flash }) => (flash[type] = runs)),

    growFlash: ({ device, type, runs }: FlashRuns) =>
      change(device, ({ flash }) => (flash[type] = [...(flash[type] ?? []), ...runs])),

    /** What the device holds; parameters as in `setParameters`, and of the records only their numbers. */
    inspect(device: DeviceName) {
      // The spread copies one level, so flash, schedules and collars in the result are still the
      // device's own objects.
      const { memory } = desk.device(device);
      return {
        ...memory,
        parameters: Object.fromEntries(currentParameters(memory).map((item) => [keyOf(item), displayValue(item)])),
        records: Object.fromEntries(Object.entries(memory.records).map(([type, { length }]) => [type, length])),
      };
    },
  };
}

export type DeviceControl = ReturnType<typeof createDeviceControl>;
