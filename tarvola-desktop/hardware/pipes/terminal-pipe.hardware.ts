/*
 * Keeps the entries for the collars and drop-offs that a terminal holds, each collar with its
 * telemetry, waiting parameter command and schedules. `collars` and `dropOffs` rebuild the list as
 * a whole, while the other pipes change one collar's entry through `change`. For a collar that
 * needs its configuration, `collars` starts further driver calls, whose results pass through those
 * same pipes. Telemetry goes on to the database and the cloud only when a caller asks for it.
 */
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { TerminalEntry } from '#common/records/devices/terminal';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { SuccessResult } from '#common/records/result';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import { ScheduleHelp } from '#common/schedule-help';
import { UtilHardware } from '#desktop/device-facts/util.hardware';
import type { StoredCollar, StoredParameters, StoredSchedule } from '#desktop/hardwareInterop/contract/records';
import { CatchUtil } from '#desktop/support/catch.util';
import { Lib } from '#desktop/support/lib';
import { TimeUtil } from '#desktop/support/time.util';
import { ConvertHardware } from '../conversion/convert.hardware';
import { ParseHardware } from '../conversion/parse.hardware';
import { RevertHardware } from '../conversion/revert.hardware';
import type { DriverCall, Pipe } from '../driver-call';
import { TerminalInterfaceHardware } from '../interface/terminal-interface.hardware';
import { LiveRecords } from '../live-records';
import { QueryHardware } from '../query.hardware';
import { DatabasePipeHardware } from './database-pipe.hardware';
import { entryOf, storedCollar } from './terminal-entries';
import { UploadPipeHardware } from './upload-pipe.hardware';

type CollarConfig = Pick<TerminalEntry, 'parameterDataList' | 'writeParameterCommand' | 'schedules'>;

const ALDER_SCHEDULES: ScheduleType[] = ['GPS', 'VHF', 'COMMUNICATION', 'PROXIMITY', 'CAMERA'];
/**
 * Subsystem 127 still counts as factory data, 128 is the first of the user's.
 */
const FIRST_USER_SUBSYSTEM = 128;

/**
 * An entry holds either a list with elements or `undefined`, never an empty list.
 */
const unlessEmpty = <Element>(list?: Element[]) => (list?.length ? list : undefined);
const dropOffEntry = (deviceId: number): TerminalEntry => ({ type: 'dropOff', deviceId });

const entriesOf = ({ terminal = [] }: DeviceConnection, kind: TerminalEntry['type']) =>
  terminal.filter(({ type }) => type === kind);

function list(connection: DeviceConnection, terminal: TerminalEntry[]): TerminalEntry[] {
  LiveRecords.learn(connection, { terminal });
  return terminal;
}

/**
 * Succeeds even if the collar has no entry. That happens while a new collar is being read, and
 * `collarEntry` then builds the entry from the returned values. `Object.assign` also copies keys
 * whose value is `undefined`, which is how the clearing pipes empty a field.
 */
function change(connection: DeviceConnection, collarId: number, config: CollarConfig): SuccessResult {
  const entry = entryOf(connection, collarId);
  if (entry) Object.assign(entry, config);
  return { success: true };
}

function schedulesBut(connection: DeviceConnection, collarId: number, type: ScheduleType): ScheduleDto[] {
  return entryOf(connection, collarId)?.schedules?.filter(({ scheduleType }) => scheduleType !== type) ?? [];
}

/**
 * The three reads run one after the other. `telemetry` is called without `saveAndUpload`, so
 * filling an entry neither stores nor uploads anything.
 */
async function readConfig(connection: DeviceConnection, collarId: number): Promise<CollarConfig> {
  const { getTelemetry, getParameterCommand } = TerminalInterfaceHardware;
  const { telemetry, parameterCommand, readSchedules } = TerminalPipeHardware;
  const device = RevertHardware.connection(connection);
  const read = (call: DriverCall<StoredParameters>, pipe: Pipe<StoredParameters | undefined, ParameterDataEntry[]>) =>
    ConvertHardware.resultIfAny(call, pipe).then(unlessEmpty);
  return {
    parameterDataList: await read(getTelemetry(device, collarId), telemetry(connection, collarId)),
    writeParameterCommand: await read(getParameterCommand(device, collarId), parameterCommand(connection, collarId)),
    schedules: await readSchedules(connection, collarId),
  };
}

/**
 * A configuration is read if the collar is not a legacy one and is either new or to be reloaded.
 * Otherwise that of the known entry is kept, and a new legacy collar has none, as spreading
 * `undefined` adds nothing. The fields after the spread replace the old ones, so `availableData`
 * is fresh in each case.
 */
async function collarEntry(connection: DeviceConnection, stored: StoredCollar, reloadConfigs: boolean) {
  const { collarID: deviceId, isLegacy, storedData } = stored;
  const availableData = await QueryHardware.addLatestRead(deviceId, ParseHardware.terminalAvailableData(storedData));
  const known = entriesOf(connection, 'collar').find((entry) => entry.deviceId === deviceId);
  const config = !isLegacy && (reloadConfigs || !known) ? await readConfig(connection, deviceId) : known;
  return { ...config, type: 'collar', deviceId, isLegacy, availableData } satisfies TerminalEntry;
}

/** A terminal may have carried its telemetry around for weeks, so only one newer than the stored values counts. */
async function saveTelemetry(collarId: number, values: ParameterDataEntry[]): Promise<void> {
  const { device, upload } = await storedCollar(collarId);
  const seconds = await QueryHardware.findDeviceTime(values);
  const storedSeconds = await QueryHardware.findDeviceTime(device?.parameterDataList);
  // With a stored time of 1000, values of 1000 or without a time stop here, and values of 1001 go
  // on. Without a stored time there is nothing to beat, so the values go on.
  if (storedSeconds !== undefined && (seconds === undefined || seconds <= storedSeconds)) return;

  if (!Lib.isAdmin && device) await DatabasePipeHardware.parameter({ deviceId: collarId }, values);
  // The local copy above doesn't depend on this: without the right to upload, or with
  // synchronisation disabled, the values still stay in the database.
  if (!upload || device?.disableSync) return;
  // The upload carries the time of the reading, not of the download from the terminal.
  const time = seconds === undefined ? undefined : TimeUtil.from2000Seconds(seconds);
  await UploadPipeHardware.device({ deviceId: collarId }, values, 'TERMINAL', time);
}

/** Keeps the `terminal` list of a terminal's live record in step with what the terminal holds. */
export class TerminalPipeHardware {
  static collars(connection: DeviceConnection, reloadConfigs = false) {
    return async (stored: StoredCollar[] = []): Promise<TerminalEntry[]> => {
      // A release transmitter reports its drop-offs through the same call, so the ids become
      // drop-off entries and replace the whole list.
      if (UtilHardware.isReleaseTransmitter(connection.deviceType)) {
        return list(
          connection,
          stored.map(({ collarID }) => dropOffEntry(collarID)),
        );
      }
      // The old list stays in place until the loop is done, because `collarEntry` looks up known
      // collars in it. Collars that the terminal no longer reports are dropped.
      const collars: TerminalEntry[] = [];
      for (const collar of stored) collars.push(await collarEntry(connection, collar, reloadConfigs));
      return list(connection, [...collars, ...entriesOf(connection, 'dropOff')]);
    };
  }

  /**
   * Without ids all drop-offs disappear and the collars stay.
   */
  static dropOffs(connection: DeviceConnection) {
    return (ids: number[] = []): TerminalEntry[] =>
      list(connection, [...entriesOf(connection, 'collar'), ...ids.map(dropOffEntry)]);
  }

  /**
   * The caller gets an empty array when there are no values, while the entry gets `undefined`. The
   * entry is updated first, and empty telemetry is never saved.
   */
  static telemetry(connection: DeviceConnection, collarId: number, saveAndUpload = false) {
    return async (stored?: StoredParameters): Promise<ParameterDataEntry[]> => {
      const values = await TerminalPipeHardware.parseParameterList(stored);
      change(connection, collarId, { parameterDataList: unlessEmpty(values) });
      if (saveAndUpload && values.length > 0) await saveTelemetry(collarId, values);
      return values;
    };
  }

  static clearTelemetry(connection: DeviceConnection, collarId: number) {
    return () => change(connection, collarId, { parameterDataList: undefined });
  }

  static parameterCommand(connection: DeviceConnection, collarId: number) {
    return async (stored?: StoredParameters): Promise<ParameterDataEntry[]> => {
      const values = await TerminalPipeHardware.parseParameterList(stored);
      change(connection, collarId, { writeParameterCommand: unlessEmpty(values) });
      return values;
    };
  }

  static clearParameterCommand(connection: DeviceConnection, collarId: number) {
    return () => change(connection, collarId, { writeParameterCommand: undefined });
  }

  /**
   * The new schedule replaces the one of its type: with GPS and VHF held, a valid GPS schedule
   * gives VHF and the new GPS, and an empty or invalid one leaves VHF alone.
   */
  static schedule(connection: DeviceConnection, collarId: number, type: ScheduleType) {
    return ({ schedule }: StoredSchedule = {}): ScheduleDto | undefined => {
      const valid = ConvertHardware.scheduleDates(schedule ? [schedule] : []).filter(UtilHardware.isValidSchedule);
      change(connection, collarId, { schedules: unlessEmpty([...schedulesBut(connection, collarId, type), ...valid]) });
      // Answers the schedule even if it is invalid, which is why `readSchedules` checks it once
      // more.
      return schedule ?? undefined;
    };
  }

  /** Without a type, all schedules are gone. */
  static clearSchedule(connection: DeviceConnection, collarId: number, type?: ScheduleType) {
    // When the last remaining type is cleared, the field becomes `undefined` too.
    return () =>
      change(connection, collarId, { schedules: type && unlessEmpty(schedulesBut(connection, collarId, type)) });
  }

  static async readSchedules(connection: DeviceConnection, collarId: number): Promise<ScheduleDto[] | undefined> {
    // A failed lookup is ignored. The type then stays unknown, and the collar is asked for the
    // types in `ALDER_SCHEDULES`.
    const deviceType = (await QueryHardware.getConnectionContext(collarId).catch(CatchUtil.ignore()))?.deviceType;
    const device = RevertHardware.connection(connection);
    const schedules: ScheduleDto[] = [];
    for (const type of !deviceType || UtilHardware.isOrbethAlder(deviceType) ? ALDER_SCHEDULES : ScheduleHelp.base()) {
      const call = TerminalInterfaceHardware.getSchedule(device, collarId, type);
      const schedule = await ConvertHardware.resultIfAny(
        call,
        TerminalPipeHardware.schedule(connection, collarId, type),
      );
      if (schedule && UtilHardware.isValidSchedule(schedule)) schedules.push(schedule);
    }
    return unlessEmpty(schedules);
  }

  /**
   * Splits the parameters by subsystem before conversion. A side without parameters has no key at
   * all, and without an answer both are missing.
   */
  static async parseParameterList(stored?: StoredParameters): Promise<ParameterDataEntry[]> {
    const sides = Object.groupBy(stored?.parameter ?? [], ({ subsystem }) =>
      subsystem < FIRST_USER_SUBSYSTEM ? 'factory' : 'user',
    );
    return UtilHardware.telemetryToDataList((await ConvertHardware.telemetry(sides)).telemetry);
  }
}
