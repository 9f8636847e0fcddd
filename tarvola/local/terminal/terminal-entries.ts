import type { DeviceConnection } from '#common/records/devices/connection';
import type { TerminalEntry } from '#common/records/devices/terminal';
import type { DeviceDataType } from '#common/records/enumerations/connection';

export type TerminalDataType = DeviceDataType | 'TELEMETRY';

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
export function downloadableTypes(entry: TerminalEntry): TerminalDataType[] {
  if (!hasAnyData(entry)) return [];
  const types = (entry.availableData ?? [])
    .filter(({ type, amount }) => amount || (type === 'MORTALITY' && !Number.isFinite(amount)))
    .map(({ type }) => type);
  return entry.parameterDataList ? ['TELEMETRY', ...types] : types;
}
