/*
 * Builds the memory with which a simulated device starts, from the same demo data that describes
 * the cloud. A plan found in the herd becomes a collar with recorded events; another plan gets its
 * device data but no records. Events are stripped and sorted by driver type, parameters are
 * encoded as telemetry items, and certain roster devices also get motion recordings, drop-offs or
 * collar slots. For the terminal, `firstMemory` calls itself to fill the slots of two collars.
 */
import type { EventType } from '#common/records/enumerations/event';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { DeviceItemDto } from '#common/records/items/device';
import type { DeviceRecord, DriverRecordType, TelemetryItem } from '#desktop/hardwareInterop/contract/records';
import { deviceTypeNamed } from '../../demo/catalogue/device-types';
import { parameters } from '../../demo/catalogue/parameters';
import { buildDevice } from '../../demo/devices';
import { buildCollar, recordedEvents } from '../../demo/project/collars';
import { herd } from '../../demo/project/herd';
import { DAY, iso, MINUTE, startOfDay } from '../../demo/time';
import { type DevicePlan, roster } from '../roster';
import type { CollarSlot, Memory, Records } from './memory';
import { USER_SUBSYSTEMS, withValue } from './parameter-items';

const UNSENT_FIXES = 12;
const TERMINAL_FIXES = 300;

/**
 * Event types without an entry here are left out of the device's records.
 */
export const driverTypes: Partial<Record<EventType, DriverRecordType>> = {
  Position: 'GPS',
  Activity: 'Activity',
  Proximity: 'Proximity',
  MortalityImplant: 'MIT',
  Separation: 'Separation',
  VaginalImplant: 'VIT',
  CollarLog: 'CollarLog',
  Mortality: 'Mortality',
};

function parameterItems({ type }: DevicePlan, { parameterDataList = [] }: DeviceItemDto): TelemetryItem[] {
  // A device type without a parameter list yields an empty set, and so a memory without
  // parameters.
  const own = new Set(deviceTypeNamed(type).availableParameters?.map(({ parameterId }) => parameterId));
  return parameters
    .filter(({ id }) => own.has(id))
    .flatMap(({ id, subsystemIdentifier = 0, identifier, isAvailableAsUserParameter }) =>
      (isAvailableAsUserParameter ? [false, true] : [false]).map((isUser) => {
        // Factory and user values share a parameter id and differ in `isUserData`. If none is
        // found, `withValue` gets undefined and makes an invalid item.
        const entry = parameterDataList.find(
          ({ parameterId, isUserData }) => parameterId === id && isUserData === isUser,
        );
        return withValue(
          { subsystem: subsystemIdentifier + (isUser ? USER_SUBSYSTEMS : 0), parameter: identifier },
          entry?.data,
        );
      }),
    );
}

/** Leaves out what an event gets on its way to the cloud. */
function asRecorded({
  idDevice,
  scts,
  insertTs,
  originCode,
  extendedMessageType,
  ...record
}: AnyEventDto): DeviceRecord {
  return record;
}

/** A collar sends only some of its fixes, so a download brings a few that the cloud has not. */
function withUnsentFixes(fixes: DeviceRecord[]): DeviceRecord[] {
  return fixes.flatMap((fix, index) => {
    // Counts the fixes that follow. Of 20 fixes, those at indexes 7 to 18 get a companion 30
    // minutes later, which makes 32. The last gets none, so the list still ends with a fix that
    // the cloud has.
    const left = fixes.length - 1 - index;
    if (left === 0 || left > UNSENT_FIXES) return [fix];
    return [fix, { ...fix, acquisitionTime: iso(Date.parse(fix.acquisitionTime ?? '') + 30 * MINUTE) }];
  });
}

/**
 * The parameters become the slot's telemetry, and GPS is cut to its last 300 fixes. The other
 * record lists are shared with the given memory.
 */
function collarSlot({ parameters: telemetry, records }: Memory): CollarSlot {
  return { telemetry, records: { ...records, GPS: records.GPS?.slice(-TERMINAL_FIXES) }, command: [], schedules: [] };
}

/** What a device holds when it first comes to the desk: the same as the cloud knows of it, and its recordings. */
export function firstMemory(plan: DevicePlan, now: number, historyDays: number): Memory {
  const entry = herd.find(({ id }) => id === plan.id);
  const device = entry ? buildCollar(entry, now) : buildDevice(plan, now);
  const records: Records = {};
  for (const [eventType, events] of entry ? recordedEvents({ now, historyDays }, entry, device) : []) {
    const type = driverTypes[eventType];
    if (type) records[type] = type === 'GPS' ? withUnsentFixes(events.map(asRecorded)) : events.map(asRecorded);
  }

  const memory: Memory = {
    hasOnlyBootloader: plan.hasOnlyBootloader ?? false,
    clockSkew: 0,
    parameters: parameterItems(plan, device),
    schedules: device.schedules ?? [],
    fence: device.virtualFenceConstructionRules ?? [],
    records,
    flash: {},
    collars: {},
    dropOffs: [],
  };
  const start = startOfDay(now) - DAY;
  // Plans are compared by identity, so a copy of a roster entry would get no recordings. They
  // start at the beginning of the previous day.
  if (plan === roster.collar) memory.flash = { ACC: [{ start, sectors: 7000 }], MAG: [{ start, sectors: 2800 }] };
  if (plan === roster.secondCollar) memory.flash = { ACC: [{ start, sectors: 300 }] };
  if (plan === roster.releaseTransmitter) memory.dropOffs = [61001];
  if (plan === roster.terminal) {
    for (const collar of [roster.bluetoothCollar, roster.secondCollar]) {
      // Passes on the same `now` and `historyDays`, so that the slot is built from the same
      // history as the collar itself. The recursion ends here, as neither collar is the terminal.
      memory.collars[collar.id] = collarSlot(firstMemory(collar, now, historyDays));
    }
    memory.collars[roster.colleaguesCollar.id] = {
      isLegacy: true,
      records: {},
      telemetry: [],
      command: [],
      schedules: [],
    };
    memory.dropOffs = [61001];
  }
  return memory;
}
