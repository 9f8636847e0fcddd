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

const CLOCK_TOLERANCE = 60_000;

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
    return async (telemetry: DeviceTelemetry): Promise<DeviceConnection> => {
      const now = TimeUtil.now();
      const result = await deviceParameter(telemetry, connectionType);
      const { baseConnection } = result;
      if (reachedAs && connectionType === 'NATIVE_BLUETOOTH') adapterIdentities.set(baseConnection, reachedAs);
      if (!result.target) return baseConnection;

      await DatabasePipeHardware.deviceParameter(result);
      const isCollar = baseConnection.deviceItem === 'collar';
      const schedules = isCollar ? await ReadPipeHardware.deviceSchedules(baseConnection) : undefined;
      const fenceRules = isCollar ? await ReadPipeHardware.deviceVirtualFenceRules(baseConnection) : undefined;
      if (UtilHardware.isTerminal(baseConnection.deviceType)) await readTerminalLists(baseConnection);

      const connection = await ReadPipeHardware.connection(result, schedules, fenceRules);
      // Before the cloud hears of it, which can take longer than the next write over another link.
      LiveRecords.learnAll(connection);
      await ReadPipeHardware.syncDeviceTime(connection, now, result.fullList).catch(CatchUtil.log('syncDeviceTime'));
      await UploadPipeHardware.device(connection, result.fullList);
      return connection;
    };
  }

  static async deviceSchedules(connection: DeviceConnection): Promise<ScheduleDto[]> {
    const types = UtilHardware.isOrbethAlder(connection.deviceType) ? ScheduleHelp.orbethAlder() : ScheduleHelp.base();
    const schedules: (ScheduleDto | undefined)[] = [];
    for (const type of types) {
      schedules.push(await ReadServiceHardware.schedule(connection, type));
      if (ScheduleHelp.hasFactory(type)) schedules.push(await ReadServiceHardware.factorySchedule(connection, type));
    }
    return schedules.filter((schedule) => schedule !== undefined);
  }

  static async deviceVirtualFenceRules(connection: DeviceConnection) {
    return UtilHardware.isOrbethAlder(connection.deviceType) ? ReadServiceHardware.virtualFence(connection) : undefined;
  }

  /** Completes the base record with its stored device, which by now holds all that was read. */
  static async connection(
    { baseConnection: connection, target, fullList }: FullDeviceParameterResult,
    schedules?: ScheduleDto[],
    fenceRules?: VirtualFenceConstructionRuleDto[],
  ): Promise<DeviceConnection> {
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
    if (Math.abs(TimeUtil.fromString(deviceTime) - now) < CLOCK_TOLERANCE) return;

    LogUtil.do(`trying syncDeviceTime from: ${deviceTime} to: ${TimeUtil.nowString()}`);
    const { id } = await QueryHardware.getParameter(IdentifierHardware.deviceTime());
    const data = String(TimeUtil.to2000Seconds(TimeUtil.now()));
    await WriteServiceHardware.parameter(connection, [{ parameterId: id, data }], true);
    const clock = fullList.find(({ parameterId }) => parameterId === id);
    if (clock) clock.data = data;
  }

  /** Answers the schedule that the device holds, if any. */
  static schedule(scheduleId: string) {
    return async (schedule?: ScheduleDto): Promise<ScheduleDto | undefined> => {
      const valid = UtilHardware.isValidSchedule(schedule) ? schedule : undefined;
      if (!Lib.isAdmin) await DatabasePipeHardware.schedule(scheduleId, valid);
      return valid;
    };
  }

  static virtualFence({ deviceId }: DeviceConnection) {
    return async (rules: VirtualFenceConstructionRuleDto[]): Promise<VirtualFenceConstructionRuleDto[]> => {
      if (!Lib.isAdmin) await DatabasePipeHardware.virtualFence(deviceId, rules);
      return rules;
    };
  }

  static parameter() {
    return (items: TelemetryItem[]) => ConvertHardware.telemetryData(Check.found(items.at(0)));
  }
}
