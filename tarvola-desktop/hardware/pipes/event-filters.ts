import type { CollarLogDto } from '#common/records/events/event';
import type { EventClass } from '#desktop/database/entities/events/event-kinds';
import { SubsystemEntity } from '#desktop/database/entities/parameters/subsystem.entity';
import { EventHelp } from '#desktop/database/help/event.help';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UtilHardware } from '#desktop/device-facts/util.hardware';
import type { DeviceRecord } from '#desktop/hardwareInterop/contract/records';
import { ConvertUtil } from '#desktop/support/convert.util';
import { TimeUtil } from '#desktop/support/time.util';

const SIGNAL_QUALITY = { min: 20, max: 0xffff };
const HIGHEST_LOG_CODE = 21;
/** The time of a record that was erased. */
const ERASED_TIME = TimeUtil.from2000Seconds(0xffff_ffff);

/** `kept` is worth storing. So many others only lie in the future, by the clock of this computer. */
type EventFilter = <Event extends DeviceRecord>(records: Event[]) => { kept: Event[]; ahead: number };
type SystemLog = Pick<CollarLogDto, 'logType' | 'value'>;

/**
 * Drops the records that come from erased or damaged memory. Positions all stay; they carry a flag of their own. Each
 * download has a filter of its own, which sees the chunks in the order of the device's memory.
 */
export async function createEventFilter(kind: EventClass): Promise<EventFilter> {
  const type = EventHelp.toType(kind);
  if (type === 'Position') return (records) => ({ kept: records, ahead: 0 });
  const namesSensor = type === 'Proximity' || EventHelp.hasExtendedMessageType(kind);
  const isSoundLog = type === 'CollarLog' ? await createLogTest() : () => true;
  const timeOf = ({ acquisitionTime }: DeviceRecord) => ConvertUtil.stringToTime(acquisitionTime);
  return (records) => {
    const maxTime = TimeUtil.now() + TimeUtil.minutes(5);
    const sound = records.filter(
      (record) =>
        UtilHardware.isValidAcquisitionTime(timeOf(record), ERASED_TIME - 1) &&
        !(namesSensor && record.idSensor === 0) &&
        isSoundLog(record),
    );
    const kept = sound.filter((record) => (timeOf(record) ?? 0) <= maxTime);
    return { kept, ahead: sound.length - kept.length };
  };
}

export async function filterEvents<Event extends DeviceRecord>(kind: EventClass, records: Event[] = []) {
  return (await createEventFilter(kind))(records).kept;
}

export async function filterCollarLogs<Log extends SystemLog>(logs: Log[] = []): Promise<Log[]> {
  return logs.filter(await createLogTest());
}

/** A system log names a subsystem and a code in its top bytes, unless it carries the data of a marker before it. */
async function createLogTest(): Promise<(log: SystemLog) => boolean> {
  const subsystems = new Set((await SelectQuery.all(SubsystemEntity)).map(({ identifier }) => identifier));
  let followsMarker = false;
  return ({ logType, value }) => {
    if (logType !== 'SYSTEM_LOG' || value == null) return true;
    if (value >= SIGNAL_QUALITY.min && value <= SIGNAL_QUALITY.max) return true;
    const [subsystem, code, detail] = [24, 16, 8].map((shift) => (value >>> shift) & 0xff);
    const isMarker = (subsystem === 1 && code === 7) || (subsystem === 7 && detail === 251);
    const isKnown = (subsystems.size === 0 || subsystems.has(subsystem)) && code <= HIGHEST_LOG_CODE;
    const isKept = followsMarker || isMarker || isKnown;
    followsMarker = isMarker;
    return isKept;
  };
}
