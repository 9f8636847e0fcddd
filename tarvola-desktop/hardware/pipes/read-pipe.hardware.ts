/*
 * Turns the answers of read calls into stored, live and uploaded records. The longest path is
 * `device`: the telemetry becomes a base record, a collar is then asked for schedules and fence
 * rules and a terminal for its lists, and `store` writes the reading and completes the record.
 * Only after that is the clock corrected and the reading uploaded. The order counts, because the
 * record is completed from what was just stored, and the clock correction changes the very list
 * that is uploaded.
 */
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { ConnectionType } from '#common/records/enumerations/connection';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { Check } from '#desktop/database/checks/check';
import { ScheduleHelp } from '#common/schedule-help';
import { IdentifierHardware } from '#desktop/device-facts/identifier.hardware';
import { UtilHardware } from '#desktop/device-facts/util.hardware';
import type { DeviceTelemetry, TelemetryItem } from '#desktop/hardwareInterop/contract/records';
import { CatchUtil } from '#desktop/support/catch.util';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { TimeUtil } from '#desktop/support/time.util';
import { ConvertHardware } from '../conversion/convert.hardware';
import { adapterIdentities } from '../conversion/provisional-address';
import { RevertHardware } from '../conversion/revert.hardware';
import type { DeviceIdentity } from '../device-identity';
import { DeviceOrder } from '../device-order';
import { ReadServiceHardware } from '../facade/read-service.hardware';
import { WriteServiceHardware } from '../facade/write-service.hardware';
import { TerminalInterfaceHardware } from '../interface/terminal-interface.hardware';
import { LiveRecords } from '../live-records';
import { QueryHardware } from '../query.hardware';
import { DatabasePipeHardware } from './database-pipe.hardware';
import { deviceParameter, type FullDeviceParameterResult } from './device-parameter';
import { downloadPipes } from './download-pipes';
import { TerminalPipeHardware } from './terminal-pipe.hardware';
import { UploadPipeHardware } from './upload-pipe.hardware';

/**
 * A key with `undefined` means that the place was read and holds no valid schedule, so `store`
 * passes the gap on to the database. A missing key means that nobody asked, and `store` leaves
 * that schedule alone.
 */
type ReadSchedules = Map<string, ScheduleDto | undefined>;

const CLOCK_TOLERANCE = 60_000;

/**
 * Drop-offs are asked of each terminal that comes here, collars only of a handheld one. Each pipe
 * replaces the entries of its own kind and carries the other kind over. The `true` has the
 * configurations of known collars read again too, except for legacy ones.
 */
async function readTerminalLists(connection: DeviceConnection): Promise<void> {
  const { getCollars, getDropOffs } = TerminalInterfaceHardware;
  const device = RevertHardware.connection(connection);
  if (UtilHardware.isHandheldTerminal(connection.deviceType)) {
    await ConvertHardware.resultIfAny(getCollars(device), TerminalPipeHardware.collars(connection, true));
  }
  await ConvertHardware.resultIfAny(getDropOffs(device), TerminalPipeHardware.dropOffs(connection));
}

/** The pipes of everything that is read from a device. */
export class ReadPipeHardware {
  static readonly deviceParameter = deviceParameter;
  static readonly data = downloadPipes.data;
  static readonly dataDone = downloadPipes.dataDone;
  static readonly motionBin = downloadPipes.motionBin;
  static readonly motionBinDone = downloadPipes.motionBinDone;
  static readonly updateLastRead = downloadPipes.updateLastRead;
  static readonly checkHandleError = downloadPipes.checkHandleError;

  /** `reachedAs` is the identity under which the link has listed the device. */
  static device(connectionType: ConnectionType, reachedAs?: DeviceIdentity) {
    // Taken while the pipe is made. Inside the returned function it would start only once the
    // telemetry has arrived.
    const note = DeviceOrder.read();
    return async (telemetry: DeviceTelemetry): Promise<DeviceConnection> => {
      // Taken before the further reads, because `syncDeviceTime` compares it with the clock value
      // in this telemetry. Taken after them, slow schedule reads would make a correct clock look
      // late.
      const now = TimeUtil.now();
      const result = await deviceParameter(telemetry, connectionType);
      const { baseConnection } = result;
      // Comes before the early return below, so that a device without a `target` is also
      // remembered under the identity by which it was reached.
      if (reachedAs && connectionType === 'NATIVE_BLUETOOTH') adapterIdentities.set(baseConnection, reachedAs);
      // Without a `target` nothing more is read, stored or uploaded, and the caller gets the bare
      // base record.
      if (!result.target) return baseConnection;

      const isCollar = baseConnection.deviceItem === 'collar';
      // For anything but a collar both stay `undefined`, and `store` then touches neither
      // schedules nor fence rules.
      const schedules = isCollar ? await ReadPipeHardware.deviceSchedules(baseConnection) : undefined;
      const fenceRules = isCollar ? await ReadPipeHardware.deviceVirtualFenceRules(baseConnection) : undefined;
      if (UtilHardware.isTerminal(baseConnection.deviceType)) await readTerminalLists(baseConnection);

      // Before the cloud hears of it, which can take longer than the next write over another link.
      const connection = await note(baseConnection, () => ReadPipeHardware.store(result, schedules, fenceRules));
      // If `note` yields no connection, the read service supplies the answer, and this pass
      // neither sets the clock nor uploads.
      if (!connection) return ReadServiceHardware.connection(baseConnection);
      // A failure is only logged, so a clock that can't be set doesn't cost the upload or the
      // answer. It must be awaited, as it may still change `result.fullList`, which the next line
      // uploads.
      await ReadPipeHardware.syncDeviceTime(connection, now, result.fullList).catch(CatchUtil.log('syncDeviceTime'));
      await UploadPipeHardware.device(connection, result.fullList);
      return connection;
    };
  }

  /** What the device holds in each place for a schedule, by the schedule's id. */
  static async deviceSchedules(connection: DeviceConnection): Promise<ReadSchedules> {
    const { deviceId } = connection;
    const types = UtilHardware.isOrbethAlder(connection.deviceType) ? ScheduleHelp.orbethAlder() : ScheduleHelp.base();
    const schedules: ReadSchedules = new Map();
    for (const type of types) {
      schedules.set(ScheduleHelp.toId(type, deviceId), await ReadServiceHardware.schedule(connection, type));
      // A type with a factory schedule fills two places in the map, the second under the id that
      // `toId` forms with `false`.
      if (!ScheduleHelp.hasFactory(type)) continue;
      const factorySchedule = await ReadServiceHardware.factorySchedule(connection, type);
      schedules.set(ScheduleHelp.toId(type, deviceId, false), factorySchedule);
    }
    return schedules;
  }

  /**
   * `undefined` means that this kind of device was not asked, and `store` then keeps the stored
   * rules. An empty list is an answer and does reach the database.
   */
  static async deviceVirtualFenceRules(connection: DeviceConnection) {
    return UtilHardware.isOrbethAlder(connection.deviceType) ? ReadServiceHardware.virtualFence(connection) : undefined;
  }

  /** Stores a complete reading, and tells the device's other records of it. */
  static async store(
    result: FullDeviceParameterResult,
    schedules: ReadSchedules = new Map(),
    fenceRules?: VirtualFenceConstructionRuleDto[],
  ): Promise<DeviceConnection> {
    // Comes first, and unlike the schedules and rules below it also runs for an admin.
    await DatabasePipeHardware.deviceParameter(result);
    if (!Lib.isAdmin) {
      // A place that was read as empty is passed on as `undefined`, the same call that a schedule
      // reset makes.
      for (const [scheduleId, schedule] of schedules) await DatabasePipeHardware.schedule(scheduleId, schedule);
      if (fenceRules) await DatabasePipeHardware.virtualFence(result.baseConnection.deviceId, fenceRules);
    }
    const held = [...schedules.values()].filter((schedule) => schedule !== undefined);
    const connection = await ReadPipeHardware.connection(result, held, fenceRules);
    LiveRecords.learnAll(connection);
    return connection;
  }

  /** Completes the base record with its stored device, which by now holds all that was read. */
  static async connection(
    { baseConnection: connection, target, fullList }: FullDeviceParameterResult,
    schedules?: ScheduleDto[],
    fenceRules?: VirtualFenceConstructionRuleDto[],
  ): Promise<DeviceConnection> {
    // For an admin, schedules and fence rules were not stored, so the device is put together from
    // the reading itself. Otherwise it is fetched from the database and the last two arguments go
    // unused, so `store` must have finished its writes. The given record is changed in place and
    // returned.
    connection.device = Lib.isAdmin
      ? {
          id: connection.deviceId,
          parameterDataList: fullList,
          schedules: ConvertHardware.scheduleDates(schedules),
          virtualFenceConstructionRules: fenceRules,
          disableSync: await QueryHardware.isSyncDisabled(connection.deviceId),
          pcbTypeId: connection.pcbType?.id,
          firmwareVersionId: connection.firmwareVersion?.id,
          deviceTypeId: connection.deviceType.id,
        }
      : await QueryHardware.getConnectedDevice(target, connection.deviceId);
    return connection;
  }

  /** Sets a clock that is off, and corrects it in `fullList`, which tells the cloud without a command of its own. */
  static async syncDeviceTime(connection: DeviceConnection, now: number, fullList: ParameterDataEntry[]) {
    const { write, isBootloader, deviceTime } = connection;
    if (!write || isBootloader || !deviceTime) return;
    // With the tolerance of 60,000, a clock that is off by 59,999 in either direction is left
    // alone, and one that is off by 60,000 is set.
    if (Math.abs(TimeUtil.fromString(deviceTime) - now) < CLOCK_TOLERANCE) return;

    LogUtil.do(`trying syncDeviceTime from: ${deviceTime} to: ${TimeUtil.nowString()}`);
    const { id } = await QueryHardware.getParameter(IdentifierHardware.deviceTime());
    // Asks for the time afresh, since `now` dates from before the schedules were read and would
    // set the clock late.
    const data = String(TimeUtil.to2000Seconds(TimeUtil.now()));
    await WriteServiceHardware.parameter(connection, [{ parameterId: id, data }], true);
    // The entry is changed in place, because the caller uploads this same array. If the list has
    // no entry for the clock, none is added.
    const clock = fullList.find(({ parameterId }) => parameterId === id);
    if (clock) clock.data = data;
  }

  /** Answers the schedule that the device holds, if any. */
  static schedule() {
    // An invalid schedule is answered like a missing one.
    return (schedule?: ScheduleDto): ScheduleDto | undefined =>
      UtilHardware.isValidSchedule(schedule) ? schedule : undefined;
  }

  static virtualFence() {
    return (rules: VirtualFenceConstructionRuleDto[]): VirtualFenceConstructionRuleDto[] => rules;
  }

  /**
   * Only the first item counts. For an empty answer `at(0)` gives `undefined`, which goes to
   * `Check.found` before anything is converted.
   */
  static parameter() {
    return (items: TelemetryItem[]) => ConvertHardware.telemetryData(Check.found(items.at(0)));
  }
}
