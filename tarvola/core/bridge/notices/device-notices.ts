import { ErrorEnum } from '#common/error.enum';
import type { DeviceReference } from '#common/records/devices/connection';
import { readDataWarning } from '../error-texts';
import { cancellable, type Notice, notice, type NoticeRules, silent, silentOn } from './notice-rule';

/**
 * Whoever closes the window of a radio call knows why nothing came of it. The text says more when the device may have
 * taken the change all the same.
 */
const unlessClosed = (message: string | undefined, otherwise: Notice) =>
  message === ErrorEnum.CANCEL ? silent() : otherwise;

/** Both texts end with the device's id. */
function onDevice(success: string, failure: string) {
  return (message: string | undefined, { deviceId }: DeviceReference) =>
    unlessClosed(
      message,
      notice(
        message?.replace(ErrorEnum.CANCEL, 'the connection was closed'),
        `${success} device ${deviceId}.`,
        `Failed to ${failure} device ${deviceId}.`,
      ),
    );
}

/** The dialog of a remote command says by itself that the app is offline, and a terminal's needs no cloud. */
const unlessOffline = (message?: string) => silentOn(['need to be online'], message, {});

/** What was read is stored, even if only its upload has failed. */
function reading(message: string | undefined, data: string, success?: string): Notice {
  return { ...cancellable(success, `Failed to read ${data}.`)(message), info: readDataWarning(message) };
}

export const deviceNotices: NoticeRules = {
  connectionCall: {
    readData: (message, { deviceId }, dataType) => {
      const data = `${dataType} data from device ${deviceId}`;
      return reading(message, data, `${data} read successfully.`);
    },
    // The call has ended by itself meanwhile, and told how.
    cancel: (message) => silentOn(['not found'], message, {}),
    updateFirmware: (message, { deviceId }) =>
      silentOn(
        ['reload failed'],
        message,
        notice(message, `Firmware on device ${deviceId} updated successfully.`, 'Failed to update firmware.'),
      ),
    downgradeFirmwareDev: (message, { deviceId }) =>
      notice(message, `Firmware on device ${deviceId} downgraded successfully.`, 'Failed to downgrade firmware.'),
  },
  connection: {
    connectRfDevice: cancellable(undefined, 'Failed to connect to device with remote stick.'),
    startNativeBleScan: silent,
    loadDevice: (message) => unlessClosed(message, {}),
    reloadDevice: (message, { deviceId }) =>
      unlessClosed(
        message,
        notice(message, `Device ${deviceId} reloaded successfully.`, `Failed to reload device ${deviceId}.`),
      ),
    writeParameter: onDevice('Parameter written successfully to', 'write parameter to'),
    resetParameter: onDevice('Parameter reset successfully on', 'reset parameter on'),
    writeSchedule: (message, device, { scheduleType }) =>
      onDevice(`${scheduleType} schedule written successfully to`, `write ${scheduleType} schedule to`)(
        message,
        device,
      ),
    resetSchedule: (message, device, scheduleType) =>
      onDevice(`${scheduleType} schedule reset successfully on`, `reset ${scheduleType} schedule on`)(message, device),
    writeVirtualFence: onDevice('Virtual fence written successfully to', 'write virtual fence to'),
    resetVirtualFence: onDevice('Virtual fence reset successfully on', 'reset virtual fence on'),
    deleteData: onDevice('Data deleted successfully from', 'delete data from'),
  },
  terminalConnection: {
    downloadData: (message, { deviceId }, collarId, dataType) =>
      reading(message, `${dataType} data of collar ${collarId} from device ${deviceId}`),
    readTelemetry: (message, { deviceId }, collarId) =>
      reading(message, `telemetry of collar ${collarId} from device ${deviceId}`),
  },
  command: {
    getRemote: unlessOffline,
    getRemoteParameter: unlessOffline,
    getRemoteSchedules: unlessOffline,
    // The verdict on a command has a notice of its own.
    validateRemoteCommand: silent,
    getScheduleTemplates: (message) =>
      silentOn(['need to be online'], message, notice(message, undefined, 'Failed to get schedule templates.')),
    scheduleFromXmlString: (message) =>
      silentOn(
        ['Default skip count is not supported in TARVOLA'],
        message,
        notice(message, undefined, 'Failed to import schedule.'),
      ),
  },
};
