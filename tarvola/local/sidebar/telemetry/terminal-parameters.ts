/*
 * Turns the entries stored on a terminal into made-up parameters: one function gives their
 * definitions, the other their values. Both start from `listsOf`, so the ids match and a value
 * finds its definition.
 */
import type { ParameterDataEntry, ParameterDto } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { TerminalEntry } from '#common/records/devices/terminal';
import { findParameter } from '#web/parameters/display/well-known-parameters';
import { isHandheldTerminal, isReleaseTransmitter } from '../../page/connection-facts';

const collarList = { id: 'terminal-collar-list', name: 'Collar List', identifier: 998 };
const dropOffList = { id: 'terminal-drop-off-list', name: 'Drop Off List', identifier: 999 };

/** A terminal's telemetry shows the devices that are stored on it as if they were parameters. */
function listsOf(connection: DeviceConnection) {
  const entries = connection.terminal ?? [];
  // Entries of any other type count as collars.
  const isDropOff = ({ type }: TerminalEntry) => type === 'dropOff';
  if (isHandheldTerminal(connection)) {
    return [
      { ...collarList, entries: entries.filter((entry) => !isDropOff(entry)) },
      { ...dropOffList, entries: entries.filter(isDropOff) },
    ];
  }
  // A release transmitter's entries all go into the one list, whatever their type. Other devices
  // get none.
  return isReleaseTransmitter(connection) ? [{ ...dropOffList, entries }] : [];
}

export function buildTerminalSyntheticParameterData(connection: DeviceConnection): ParameterDataEntry[] {
  // Entries 12 and 15 become "12, 15". An empty list joins to an empty text and is shown as "-".
  return listsOf(connection).map(({ id, entries }) => ({
    parameterId: id,
    data: entries.map(({ deviceId }) => deviceId).join(', ') || '-',
    isUserData: false,
  }));
}

/** Copies of the catalogue's first system parameter, so that they land in its category. */
export function terminalParameters(connection: DeviceConnection, catalogue: readonly ParameterDto[]): ParameterDto[] {
  const model = findParameter(catalogue, 'model');
  // Without a parameter to copy, there are no definitions, though the data is still built.
  if (!model) return [];
  // The own fields must follow the spread to replace those of the copied parameter. The identifier
  // doubles as the order, 998 for collars and 999 for drop offs.
  return listsOf(connection).map(({ id, name, identifier }) => ({
    ...model,
    id,
    name,
    identifier,
    orderInSubcategory: identifier,
    value: 'STRING',
    advanced: false,
    isAvailableAsUserParameter: false,
  }));
}
