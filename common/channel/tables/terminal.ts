/*
 * Describes the calls for a terminal and the collars and drop-offs stored in it. Apart from the
 * two calls that list what is stored, each entry is built with `OnStored`, which puts the terminal
 * and the device id first and adds the arguments of the operation after them. The entries cover
 * the stored list itself, downloaded data, telemetry, remote parameter commands and schedules.
 */
import type { ParameterDataEntry } from '../../records/catalogue/parameter';
import type { DeviceReference } from '../../records/devices/connection';
import type { AvailableDataEntry } from '../../records/devices/device-data';
import type { TerminalEntry } from '../../records/devices/terminal';
import type { DeviceDataType } from '../../records/enumerations/connection';
import type { ScheduleType } from '../../records/enumerations/schedule';
import type { SuccessResult } from '../../records/result';
import type { ScheduleDto } from '../../records/schedules/schedule';
import { type } from '../placeholder';

/** An operation on one collar or drop-off that is stored in the terminal. */
type OnStored<Result, Rest extends unknown[] = []> = (
  terminal: DeviceReference,
  deviceId: number,
  ...rest: Rest
) => Result;

/**
 * The second type argument of `OnStored` is a tuple that becomes the trailing arguments:
 * `downloadData` is called as `(terminal, deviceId, dataType, forceUpload?)`, and `addCollar`,
 * without a tuple, as `(terminal, deviceId)`. Adding and clearing data answer terminal entries,
 * whereas removing answers only a `SuccessResult`, so a caller that shows the list has to fetch it
 * again after a removal.
 */
export const terminalConnection = () => ({
  getStoredCollars: type<(terminal: DeviceReference) => TerminalEntry[]>(),
  addCollar: type<OnStored<TerminalEntry[]>>(),
  removeCollar: type<OnStored<SuccessResult>>(),
  getStoredDropOffs: type<(terminal: DeviceReference) => TerminalEntry[]>(),
  addDropOff: type<OnStored<TerminalEntry[]>>(),
  removeDropOff: type<OnStored<SuccessResult>>(),
  clearDataAll: type<OnStored<TerminalEntry[]>>(),
  clearDataType: type<OnStored<TerminalEntry[], [dataType: DeviceDataType]>>(),
  downloadData: type<OnStored<AvailableDataEntry | undefined, [dataType: DeviceDataType, forceUpload?: boolean]>>(),
  readTelemetry: type<OnStored<ParameterDataEntry[]>>(),
  eraseTelemetry: type<OnStored<SuccessResult>>(),
  getRemoteParameterCommand: type<OnStored<ParameterDataEntry[]>>(),
  setRemoteParameterCommand: type<OnStored<ParameterDataEntry[], [parameterDatas: ParameterDataEntry[]]>>(),
  appendRemoteParameterCommand: type<OnStored<ParameterDataEntry[], [parameterDatas: ParameterDataEntry[]]>>(),
  clearRemoteParameterCommand: type<OnStored<SuccessResult>>(),
  clearAllSchedules: type<OnStored<SuccessResult>>(),
  clearSchedule: type<OnStored<SuccessResult, [scheduleType: ScheduleType]>>(),
  getSchedule: type<OnStored<ScheduleDto | undefined, [scheduleType: ScheduleType]>>(),
  /** An empty schedule clears its type and answers nothing. */
  setSchedule: type<OnStored<ScheduleDto | undefined, [schedule: ScheduleDto]>>(),
});
