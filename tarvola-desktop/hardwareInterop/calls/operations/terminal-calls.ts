import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type {
  DeviceTarget,
  DriverDataType,
  StoredCollar,
  StoredParameters,
  TelemetryItem,
} from '../../contract/records';
import { Assembly } from '../../host/assembly';
import type { DeviceAccess } from '../device-access';
import { JSONConvert } from '../json-convert';
import { Wrappers } from '../wrappers';
import { type RecordDownload, recordDownload, type RecordHandler } from './data-calls';

const { TerminalExports } = Assembly.Exports;
const { read, serialize, storedTerminalSchedule } = JSONConvert;

type ByIdOperation =
  | 'AddCollar'
  | 'RemoveCollar'
  | 'AddDropOff'
  | 'RemoveDropOff'
  | 'ReadDownloadedTelemetry'
  | 'ClearDownloadedTelemetry'
  | 'GetRemoteParameterCommand';

/** An operation that takes nothing but the id of a stored device. */
function byId<Data = unknown>(name: ByIdOperation) {
  return (terminal: DeviceTarget, id: number) =>
    Wrappers.any<Data>(terminal, (token) => TerminalExports[name](token, id));
}

function download(terminal: DeviceTarget, collarId: number, type: DriverDataType): RecordDownload;
function download(terminal: DeviceTarget, collarId: number, type: DriverDataType, handler: RecordHandler): DeviceAccess;
function download(terminal: DeviceTarget, collarId: number, type: DriverDataType, handler?: RecordHandler) {
  return recordDownload(terminal, (token) => TerminalExports.DownloadData(token, collarId, type), handler);
}

const clearType = (terminal: DeviceTarget, collarId: number, type: DriverDataType | null) =>
  Wrappers.any(terminal, (token) => TerminalExports.ClearDownloadedData(token, collarId, type));

const clearSchedule = (terminal: DeviceTarget, collarId: number, type: ScheduleType | null) =>
  Wrappers.any(terminal, (token) => TerminalExports.ClearSchedules(token, collarId, type));

const setCommand = (append: boolean) => (terminal: DeviceTarget, collarId: number, items: TelemetryItem[]) =>
  Wrappers.any(terminal, (token) =>
    TerminalExports.SetRemoteParameterCommand(token, collarId, serialize(items), append),
  );

/** For a handheld terminal or a release transmitter. */
export const terminalCalls = {
  getStoredCollars: (terminal: DeviceTarget) =>
    Wrappers.any(terminal, TerminalExports.GetStoredCollars, read<StoredCollar[]>),
  addCollar: byId('AddCollar'),
  removeCollar: byId('RemoveCollar'),
  getStoredDropOffs: (terminal: DeviceTarget) =>
    Wrappers.any(terminal, TerminalExports.GetStoredDropOffs, read<number[]>),
  addDropOff: byId('AddDropOff'),
  removeDropOff: byId('RemoveDropOff'),

  CollarData: {
    download,
    clearAll: (terminal: DeviceTarget, collarId: number) => clearType(terminal, collarId, null),
    clearType,
  },

  CollarConfig: {
    readDownloadedTelemetry: byId<StoredParameters>('ReadDownloadedTelemetry'),
    eraseDownloadedTelemetry: byId('ClearDownloadedTelemetry'),
    getRemoteParameterCommand: byId<StoredParameters>('GetRemoteParameterCommand'),
    setRemoteParameterCommand: setCommand(false),
    appendRemoteParameterCommand: setCommand(true),
    clearRemoteParameterCommand: (terminal: DeviceTarget, collarId: number) =>
      setCommand(false)(terminal, collarId, []),
    clearAllSchedules: (terminal: DeviceTarget, collarId: number) => clearSchedule(terminal, collarId, null),
    clearSchedule,

    getStoredRemoteSchedule: (terminal: DeviceTarget, collarId: number, type: ScheduleType) =>
      Wrappers.any(
        terminal,
        (token) => TerminalExports.ReadStoredSchedule(token, collarId, type),
        storedTerminalSchedule,
      ),

    setStoredRemoteSchedule: (terminal: DeviceTarget, collarId: number, schedule: ScheduleDto) =>
      Wrappers.any(terminal, (token) => TerminalExports.WriteStoredSchedule(token, collarId, serialize(schedule))),
  },
};
