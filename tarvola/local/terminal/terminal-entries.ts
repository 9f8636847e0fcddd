import type { DeviceConnection } from '#common/records/devices/connection';
import type { TerminalEntry } from '#common/records/devices/terminal';
import type { DataPart } from '../download/download-state';

export function collarEntries({ terminal }: DeviceConnection): TerminalEntry[] {
  return (terminal ?? []).filter(({ type }) => type !== 'dropOff');
}

/** A release transmitter holds nothing else, whatever its entries call themselves. */
export function dropOffEntries({ terminal }: DeviceConnection, isReleaseTransmitter: boolean): TerminalEntry[] {
  return (terminal ?? []).filter(({ type }) => isReleaseTransmitter || type === 'dropOff');
}

export function hasCommand({ writeParameterCommand, schedules }: TerminalEntry): boolean {
  return Boolean(writeParameterCommand || schedules);
}

export function hasAnyData({ parameterDataList, availableData }: TerminalEntry): boolean {
  return Boolean(parameterDataList || availableData?.some(({ amount }) => amount));
}

/** The terminal does not count mortality events, so they are only asked for along with other data. */
export function downloadableParts(entry: TerminalEntry): DataPart[] {
  if (!hasAnyData(entry)) return [];
  const { deviceId: collarId, parameterDataList, availableData = [] } = entry;
  const parts = availableData
    .filter(({ type, amount }) => amount || (type === 'MORTALITY' && !Number.isFinite(amount)))
    .map(({ type }): DataPart => ({ dataType: type, collarId }));
  return parameterDataList ? [{ dataType: 'TELEMETRY', collarId }, ...parts] : parts;
}
