/*
 * Describes the columns of the device table as plain data, with functions that turn a connection
 * into text, a style or a control. The functions work on the row they are given and keep no state.
 * Whatever needs more than the row, such as a firmware upgrade or a change of the synchronization,
 * goes through the actions that the caller passes in, and these run only when a cell asks for them
 * or is used.
 */
import type { DeviceConnection } from '#common/records/devices/connection';
import { alarmingCellStyle } from '#web/shared/colors/indian-color';
import { Translator } from '#web/shared/format/translator';
import type { DatatableColumn } from '#web/table/config/datatable-column';
import { isConfigurationDevice } from './connection-facts';

/**
 * Supplied by the caller, so that the columns need no injected services.
 */
export interface DeviceColumnActions {
  hasNewerFirmware(connection: DeviceConnection): boolean;
  /**
   * Undefined when nothing stands against it.
   */
  objection(connection: DeviceConnection): string | undefined;
  firmwareUpgrade(connection: DeviceConnection): void;
  onToggleSync(connection: DeviceConnection, isOn: boolean): void;
}

const syncHint = 'Auto upload new data to Tarvola Web';

/**
 * Undefined leaves the cell in its normal style.
 */
const redWhen = (isAlarming: boolean | undefined) => (isAlarming ? alarmingCellStyle : undefined);

/**
 * The order of the checks decides the text. A bootloader without any access shows "no access", and
 * one with access shows "bootloader" in place of its rights.
 */
function accessText({ isLoading, isNotLoaded, isUnsupported, isBootloader, read, write }: DeviceConnection): string {
  // A device that is loading has no text yet, unless it is also marked as not loaded; then its
  // rights are shown.
  if ((isLoading && !isNotLoaded) || isUnsupported) return '';
  if (!read && !write) return 'no access';
  if (isBootloader) return 'bootloader';
  // Reached with write access alone, which gets no text.
  if (!read) return '';
  return write ? 'read/write' : 'read';
}

function syncTooltip(connection: DeviceConnection): string {
  // Comes first, because for such a device the upload permission makes no difference to the text.
  if (isConfigurationDevice(connection)) return 'Synchronize is not available for this device';
  return connection.upload ? syncHint : 'Need upload permission to edit';
}

export function deviceColumns(actions: DeviceColumnActions): DatatableColumn<DeviceConnection>[] {
  return [
    {
      columnId: 1,
      fieldName: 'deviceId',
      headerName: 'Device ID',
      // The id of an unsupported device is left blank; the type column marks the row instead.
      translator: ({ deviceId, isUnsupported }) => (isUnsupported ? '' : deviceId),
      isLoading: ({ isLoading }) => Boolean(isLoading),
    },
    {
      columnId: 2,
      fieldName: 'deviceType',
      translator: ({ deviceType, isUnsupported }) =>
        `${deviceType?.customerName ?? ''}${isUnsupported ? ' (Unsupported)' : ''}`,
    },
    {
      columnId: 3,
      fieldName: 'device.comType',
      headerName: 'Com Type',
      headerHoverText: 'Communication Type',
      // A configuration device shows UHF whatever its record says. For others the device's own
      // value goes before that of its type.
      translator: (row) =>
        isConfigurationDevice(row) ? 'UHF' : Translator.comType(row.device?.comType ?? row.deviceType?.comType),
    },
    {
      columnId: 4,
      fieldName: 'type',
      headerName: 'Connection',
      translator: ({ type, isBluetoothLost }) => Translator.connectionType(type, isBluetoothLost),
      cellStyle: ({ isBluetoothLost }) => redWhen(isBluetoothLost),
    },
    {
      columnId: 5,
      fieldName: 'firmwareVersion',
      headerName: 'Firmware',
      translator: ({ firmwareVersion }) => Translator.version(firmwareVersion),
      component: {
        name: 'DatatableFirmwareComponent',
        input: {
          value: ({ firmwareVersion }) => Translator.version(firmwareVersion),
          hasWrite: ({ write }) => write,
          hasNewerFirmware: (row) => actions.hasNewerFirmware(row),
          objection: (row) => actions.objection(row),
        },
        output: {
          firmwareUpgrade: (click, row) => {
            // Keeps the click on the upgrade from also reaching the elements around it, such as
            // the row.
            click.stopPropagation();
            actions.firmwareUpgrade(row);
          },
        },
      },
    },
    {
      columnId: 6,
      fieldName: 'mainVoltage',
      headerName: 'Main [V]',
      headerHoverText: 'Last Main Battery Voltage [V]',
      translator: ({ mainVoltage }) => Translator.milliVolt(mainVoltage),
    },
    {
      columnId: 7,
      fieldName: 'backupVoltage',
      headerName: 'Beacon [V]',
      headerHoverText: 'Last Backup Battery Voltage [V]',
      translator: ({ backupVoltage }) => Translator.milliVolt(backupVoltage),
    },
    {
      columnId: 8,
      fieldName: 'device.disableSync',
      headerName: 'Synchronize',
      headerHoverText: syncHint,
      // The stored flag is the reverse of what the column shows: a missing flag, or a missing
      // device, reads as switched on. A configuration device always reads as off.
      translator: (row) => !isConfigurationDevice(row) && !row.device?.disableSync,
      toggle: {
        onToggle: (row, isOn) => actions.onToggleSync(row, isOn),
        // There is no toggle until the device has been read and may be read.
        doHide: ({ isLoading, read, isNotLoaded }) => Boolean(isLoading || !read || isNotLoaded),
        // Without upload permission the toggle stays visible but locked, and the hover text gives
        // the reason.
        isDisabled: ({ upload }) => !upload,
        hoverText: syncTooltip,
      },
    },
    {
      columnId: 9,
      fieldName: 'read,write',
      headerName: 'Access',
      translator: accessText,
      cellStyle: ({ isBootloader }) => redWhen(isBootloader),
    },
    { columnId: 10, fieldName: 'deviceState' },
    { columnId: 11, fieldName: 'deviceTime', translator: ({ deviceTime }) => Translator.utcDate(deviceTime) },
  ];
}
