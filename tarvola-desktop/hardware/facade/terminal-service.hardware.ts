/*
 * Carries out work on the collars and drop-offs that a terminal stores, always through the
 * connection of the terminal and with the id of the stored device beside it. Additions, and writes
 * of commands or schedules, run first and are then read back, so the caller gets what the terminal
 * holds and not an echo of the input. Removals edit the list in the record instead, and the other
 * clearing calls leave the follow-up to their pipe. Downloads return a handle, since they report
 * progress while they run.
 */
import { ErrorEnum } from '#common/error.enum';
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { TerminalEntry } from '#common/records/devices/terminal';
import type { DeviceDataType } from '#common/records/enumerations/connection';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { SuccessResult } from '#common/records/result';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import { ConvertHardware } from '../conversion/convert.hardware';
import { RevertHardware } from '../conversion/revert.hardware';
import type { DriverCall } from '../driver-call';
import { TerminalInterfaceHardware } from '../interface/terminal-interface.hardware';
import { PipeHardware } from '../pipes/pipe.hardware';
import { ReadPipeHardware } from '../pipes/read-pipe.hardware';
import { entryOf, storedCollar } from '../pipes/terminal-entries';
import { TerminalPipeHardware } from '../pipes/terminal-pipe.hardware';
import { LiveRecords } from '../live-records';
import { QueryHardware } from '../query.hardware';
import type { DataCallOptions, DownloadHandle } from './read-service.hardware';

const device = (connection: DeviceConnection) => RevertHardware.connection(connection);
/**
 * For commands whose answer holds nothing to keep. Callers await it before they read back or edit
 * the list, so a rejection stops them before that step.
 */
const run = (call: DriverCall) => ConvertHardware.result(call, PipeHardware.empty());

/** A command waits for the collar, so it has to fit the collar and not the terminal. */
async function encodeFor(collarId: number, entries: ParameterDataEntry[]) {
  return RevertHardware.parameters(entries, await QueryHardware.getConnectionContext(collarId));
}

/**
 * An entry goes only if both type and id match: removing drop-off 61001 would leave a collar with
 * the same number in place. Success is returned even when no entry matched, and a record without a
 * list keeps it undefined.
 */
function dropEntry(connection: DeviceConnection, type: TerminalEntry['type'], deviceId: number): SuccessResult {
  const terminal = connection.terminal?.filter((entry) => entry.type !== type || entry.deviceId !== deviceId);
  LiveRecords.learn(connection, { terminal });
  return { success: true };
}

/** Works on what a handheld terminal or release transmitter stores, and keeps the record's `terminal` list in step. */
export class TerminalServiceHardware {
  /** Without `reloadConfigs`, only the collars that are new to the list have their configuration read. */
  static async getStoredCollars(connection: DeviceConnection, reloadConfigs = true): Promise<TerminalEntry[]> {
    const call = TerminalInterfaceHardware.getCollars(device(connection));
    return ConvertHardware.result(call, TerminalPipeHardware.collars(connection, reloadConfigs));
  }

  /**
   * Reads the list again without a reload, so the new collar's configuration is fetched while the
   * collars already listed are not asked for theirs again.
   */
  static async addCollar(connection: DeviceConnection, collarId: number): Promise<TerminalEntry[]> {
    await run(TerminalInterfaceHardware.addCollar(device(connection), collarId));
    return TerminalServiceHardware.getStoredCollars(connection, false);
  }

  static async removeCollar(connection: DeviceConnection, collarId: number): Promise<SuccessResult> {
    await run(TerminalInterfaceHardware.removeCollar(device(connection), collarId));
    // Comes after the awaited command, so a rejected removal leaves the entry in the record.
    return dropEntry(connection, 'collar', collarId);
  }

  static async getStoredDropOffs(connection: DeviceConnection): Promise<TerminalEntry[]> {
    const call = TerminalInterfaceHardware.getDropOffs(device(connection));
    return ConvertHardware.result(call, TerminalPipeHardware.dropOffs(connection));
  }

  /**
   * Drop-offs have no counterpart to `reloadConfigs`; the whole list is read again.
   */
  static async addDropOff(connection: DeviceConnection, dropOffId: number): Promise<TerminalEntry[]> {
    await run(TerminalInterfaceHardware.addDropOff(device(connection), dropOffId));
    return TerminalServiceHardware.getStoredDropOffs(connection);
  }

  static async removeDropOff(connection: DeviceConnection, dropOffId: number): Promise<SuccessResult> {
    await run(TerminalInterfaceHardware.removeDropOff(device(connection), dropOffId));
    return dropEntry(connection, 'dropOff', dropOffId);
  }

  /**
   * The promise gives the handle and not the data: a caller awaits this method first and then the
   * handle's `result`.
   */
  static async downloadDataCall(options: DataCallOptions & { collarId: number }): Promise<DownloadHandle> {
    const { connection, collarId, dataType, onProgress, forceUpload } = options;
    // The data belongs to the collar, so its stored record is used and not the terminal's. The
    // available data is laid over it from the terminal's entry, because that describes what can be
    // fetched here; without an entry it becomes undefined, even if the stored record had a value.
    const collar = { ...(await storedCollar(collarId)), availableData: entryOf(connection, collarId)?.availableData };
    const call = TerminalInterfaceHardware.downloadData({
      _device: device(connection),
      _dataType: RevertHardware.deviceData(dataType),
      collarId,
      onData: await ReadPipeHardware.data(dataType, collar, 'TERMINAL'),
      onProgress,
    });
    // Gets the same `collar` object as the data handler above, so that rows and closing step refer
    // to one device.
    return ConvertHardware.call(call, ReadPipeHardware.dataDone(dataType, collar, forceUpload));
  }

  static async clearData(
    connection: DeviceConnection,
    collarId: number,
    dataType: DeviceDataType,
  ): Promise<TerminalEntry[]> {
    // Any other type would reach the terminal as "GPS" and erase the positions.
    if (!RevertHardware.hasDriverName(dataType)) throw ErrorEnum.INVALID_INPUT;
    const driverType = RevertHardware.deviceData(dataType);
    await run(TerminalInterfaceHardware.clearDataType(device(connection), collarId, driverType));
    // The amounts in the list are out of date after clearing, so they are read again;
    // configurations are not affected and are left alone.
    return TerminalServiceHardware.getStoredCollars(connection, false);
  }

  /**
   * Needs no check of a type, as the driver has a separate command for clearing everything.
   */
  static async clearAllData(connection: DeviceConnection, collarId: number): Promise<TerminalEntry[]> {
    await run(TerminalInterfaceHardware.clearDataAll(device(connection), collarId));
    return TerminalServiceHardware.getStoredCollars(connection, false);
  }

  /**
   * The values are returned either way; by default they are neither stored nor sent.
   */
  static async readTelemetry(
    connection: DeviceConnection,
    collarId: number,
    saveAndUpload = false,
  ): Promise<ParameterDataEntry[]> {
    const call = TerminalInterfaceHardware.getTelemetry(device(connection), collarId);
    return ConvertHardware.result(call, TerminalPipeHardware.telemetry(connection, collarId, saveAndUpload));
  }

  /**
   * The pipe is told the collar as well, so that the matching entry can follow what the terminal
   * has dropped.
   */
  static async clearTelemetry(connection: DeviceConnection, collarId: number): Promise<SuccessResult> {
    const call = TerminalInterfaceHardware.clearTelemetry(device(connection), collarId);
    return ConvertHardware.result(call, TerminalPipeHardware.clearTelemetry(connection, collarId));
  }

  static async getRemoteParameterCommand(
    connection: DeviceConnection,
    collarId: number,
  ): Promise<ParameterDataEntry[]> {
    const call = TerminalInterfaceHardware.getParameterCommand(device(connection), collarId);
    return ConvertHardware.result(call, TerminalPipeHardware.parameterCommand(connection, collarId));
  }

  static async setRemoteParameterCommand(
    connection: DeviceConnection,
    collarId: number,
    entries: ParameterDataEntry[],
  ): Promise<ParameterDataEntry[]> {
    // Encoding is awaited before the call is built, so if it throws, the terminal is sent nothing
    // and keeps its earlier command.
    const items = await encodeFor(collarId, entries);
    await run(TerminalInterfaceHardware.setParameterCommand(device(connection), collarId, items));
    return TerminalServiceHardware.getRemoteParameterCommand(connection, collarId);
  }

  /**
   * Returns the whole command, not just the added part: with 2:4 already set, appending 7:1 gives
   * back both values.
   */
  static async appendRemoteParameterCommand(
    connection: DeviceConnection,
    collarId: number,
    entries: ParameterDataEntry[],
  ): Promise<ParameterDataEntry[]> {
    const items = await encodeFor(collarId, entries);
    await run(TerminalInterfaceHardware.appendParameterCommand(device(connection), collarId, items));
    return TerminalServiceHardware.getRemoteParameterCommand(connection, collarId);
  }

  static async clearRemoteParameterCommand(connection: DeviceConnection, collarId: number): Promise<SuccessResult> {
    const call = TerminalInterfaceHardware.clearParameterCommand(device(connection), collarId);
    return ConvertHardware.result(call, TerminalPipeHardware.clearParameterCommand(connection, collarId));
  }

  static async getSchedule(
    connection: DeviceConnection,
    collarId: number,
    type: ScheduleType,
  ): Promise<ScheduleDto | undefined> {
    const call = TerminalInterfaceHardware.getSchedule(device(connection), collarId, type);
    return ConvertHardware.result(call, TerminalPipeHardware.schedule(connection, collarId, type));
  }

  static async setSchedule(
    connection: DeviceConnection,
    collarId: number,
    schedule: ScheduleDto,
  ): Promise<ScheduleDto | undefined> {
    // What is set by hand counts as the user's, whatever flag the schedule came with. The spread
    // makes a copy, so the caller's object keeps its own flag.
    await run(TerminalInterfaceHardware.setSchedule(device(connection), collarId, { ...schedule, userDefined: true }));
    return TerminalServiceHardware.getSchedule(connection, collarId, schedule.scheduleType);
  }

  static async clearSchedule(
    connection: DeviceConnection,
    collarId: number,
    type: ScheduleType,
  ): Promise<SuccessResult> {
    // The driver takes a missing type for all types.
    if (!type) throw ErrorEnum.SCHEDULE_UNKNOWN_TYPE;
    // The type goes to the pipe as well, which limits the change in the record to that one
    // schedule.
    const call = TerminalInterfaceHardware.clearSchedule(device(connection), collarId, type);
    return ConvertHardware.result(call, TerminalPipeHardware.clearSchedule(connection, collarId, type));
  }

  static async clearAllSchedules(connection: DeviceConnection, collarId: number): Promise<SuccessResult> {
    const call = TerminalInterfaceHardware.clearAllSchedules(device(connection), collarId);
    // Here the type is left out on purpose: without one, the pipe drops all schedules of the
    // collar's entry.
    return ConvertHardware.result(call, TerminalPipeHardware.clearSchedule(connection, collarId));
  }
}
