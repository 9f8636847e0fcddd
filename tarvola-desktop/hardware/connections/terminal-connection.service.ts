/*
 * Carries out what the user asks of the collars and drop-offs on a terminal. Each method takes the
 * terminal's reference to one of the blocker functions, which provides the session with its
 * connection; there the rights and values are checked, and then ServiceHardware.terminal is
 * called. Requests that change what is stored pass through change, which handles failures and
 * settles the order of the list, while plain reads answer directly. Reads ask for the read right
 * on the terminal and the others for write.
 */
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection, DeviceReference } from '#common/records/devices/connection';
import type { DeviceDataType } from '#common/records/enumerations/connection';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import { Check } from '#desktop/database/checks/check';
import { Lib } from '#desktop/support/lib';
import { DeviceOrder } from '../device-order';
import { QueryHardware } from '../query.hardware';
import { ServiceHardware } from '../service.hardware';
import { blocker, blockerAction, blockerCall, type Session } from './blocker';
import { UsbConnection } from './managers/usb.connection';
import type { DownloadProgressHandler } from '../driver-call';
import { isEmptySchedule } from './requests/device-checks';
import { referenceTo } from './requests/download';
import {
  checkCollarRole,
  checkDeviceRole,
  checkDropOffRole,
  checkParameterCommand,
  checkTerminal,
} from './requests/terminal-checks';

/**
 * Takes a promise, not a function: the terminal is already being called when this begins. That is
 * why callers await their checks before they build the argument.
 */
async function change<Result>(terminal: DeviceConnection, work: Promise<Result>): Promise<Result> {
  // A failed call may still have changed the terminal, so its error goes to the handler for
  // changes. If that rejects, the step below is left out and the caller gets the error.
  const result = await work.catch(UsbConnection.catchChange(terminal));
  await DeviceOrder.change(terminal);
  return result;
}

/**
 * The collars and drop-offs that a handheld terminal or release transmitter stores. Every check comes before the
 * terminal is called, so a refused request changes nothing.
 */
export class TerminalConnectionService {
  static getStoredCollars(terminal: DeviceReference) {
    return blocker(terminal, ({ connection }) => {
      checkTerminal(connection, 'read');
      return ServiceHardware.terminal.getStoredCollars(connection);
    });
  }

  static addCollar(terminal: DeviceReference, collarId: number) {
    return blocker(terminal, async ({ connection }) => {
      // The id may be that of a collar or a drop-off, and the two need different roles:
      // DATA_MANAGER for a collar, DEVICE_MANAGER for a drop-off.
      await checkDeviceRole(connection, collarId, 'DATA_MANAGER', 'DEVICE_MANAGER');
      return change(connection, ServiceHardware.terminal.addCollar(connection, collarId));
    });
  }

  static removeCollar(terminal: DeviceReference, collarId: number) {
    return blockerAction(terminal, async ({ connection }) => {
      // With no role of its own for drop-offs, the one for collars applies to both.
      await checkDeviceRole(connection, collarId, 'DATA_MANAGER');
      return change(connection, ServiceHardware.terminal.removeCollar(connection, collarId));
    });
  }

  static getStoredDropOffs(terminal: DeviceReference) {
    return blocker(terminal, ({ connection }) => {
      checkTerminal(connection, 'read');
      return ServiceHardware.terminal.getStoredDropOffs(connection);
    });
  }

  static addDropOff(terminal: DeviceReference, dropOffId: number) {
    return blocker(terminal, async ({ connection }) => {
      // Adding a drop-off asks for the role of device manager, while removing one below asks for
      // that of data manager.
      await checkDropOffRole(connection, dropOffId, 'DEVICE_MANAGER');
      return change(connection, ServiceHardware.terminal.addDropOff(connection, dropOffId));
    });
  }

  static removeDropOff(terminal: DeviceReference, dropOffId: number) {
    return blockerAction(terminal, async ({ connection }) => {
      await checkDropOffRole(connection, dropOffId, 'DATA_MANAGER');
      return change(connection, ServiceHardware.terminal.removeDropOff(connection, dropOffId));
    });
  }

  static clearDataAll(terminal: DeviceReference, collarId: number) {
    return blocker(terminal, async ({ connection }) => {
      await checkCollarRole(connection, collarId, 'DATA_MANAGER');
      return change(connection, ServiceHardware.terminal.clearAllData(connection, collarId));
    });
  }

  static clearDataType(terminal: DeviceReference, collarId: number, dataType: DeviceDataType) {
    return blocker(terminal, async ({ connection }) => {
      await checkCollarRole(connection, collarId, 'DATA_MANAGER');
      return change(connection, ServiceHardware.terminal.clearData(connection, collarId, dataType));
    });
  }

  /**
   * Fetches the data that the terminal holds of a collar. The terminal's memory is not changed, so
   * this does not go through change, but the check still asks for the write right, the default of
   * checkCollarRole.
   */
  static downloadData(terminal: DeviceReference, collarId: number, dataType: DeviceDataType, forceUpload?: boolean) {
    const start = async ({ connection }: Session) => {
      await checkCollarRole(connection, collarId, 'DATA_MANAGER');
      const device = referenceTo(connection);
      // The reference names the terminal that is read. The collar and the kind of data follow at
      // the end, so that the page can tell for which entry the progress counts.
      const onProgress: DownloadProgressHandler = (percent, amount, secondsLeft) =>
        Lib.provider.send('connectionCall', 'onProgress', device, percent, amount, secondsLeft, collarId, dataType);
      return ServiceHardware.terminal.downloadDataCall({ connection, collarId, dataType, onProgress, forceUpload });
    };
    // The download goes through blockerCall because it yields a call with a result to wait for,
    // not the finished data.
    return blockerCall(terminal, start, dataType);
  }

  static readTelemetry(terminal: DeviceReference, collarId: number) {
    return blocker(terminal, async ({ connection }) => {
      // A reader's role is enough here, and so is the read right on the terminal.
      await checkCollarRole(connection, collarId, 'READER', 'read');
      return ServiceHardware.terminal.readTelemetry(connection, collarId, true);
    });
  }

  static eraseTelemetry(terminal: DeviceReference, collarId: number) {
    return blockerAction(terminal, async ({ connection }) => {
      // Erasing asks for more than reading: the role of device manager and, by default, the write
      // right.
      await checkCollarRole(connection, collarId, 'DEVICE_MANAGER');
      return change(connection, ServiceHardware.terminal.clearTelemetry(connection, collarId));
    });
  }

  static getRemoteParameterCommand(terminal: DeviceReference, collarId: number) {
    return blocker(terminal, async ({ connection }) => {
      await checkCollarRole(connection, collarId, 'READER', 'read');
      return ServiceHardware.terminal.getRemoteParameterCommand(connection, collarId);
    });
  }

  static setRemoteParameterCommand(terminal: DeviceReference, collarId: number, values: ParameterDataEntry[]) {
    return blocker(terminal, async ({ connection }) => {
      await checkCollarRole(connection, collarId, 'DEVICE_MANAGER');
      // The values are checked against the collar's device type before anything is sent. One
      // refused value stops the whole command.
      await checkParameterCommand(collarId, values);
      return change(connection, ServiceHardware.terminal.setRemoteParameterCommand(connection, collarId, values));
    });
  }

  static appendRemoteParameterCommand(terminal: DeviceReference, collarId: number, values: ParameterDataEntry[]) {
    return blocker(terminal, async ({ connection }) => {
      await checkCollarRole(connection, collarId, 'DEVICE_MANAGER');
      // Only the values to be added are checked here, not those that already wait on the terminal.
      await checkParameterCommand(collarId, values);
      return change(connection, ServiceHardware.terminal.appendRemoteParameterCommand(connection, collarId, values));
    });
  }

  static clearRemoteParameterCommand(terminal: DeviceReference, collarId: number) {
    return blockerAction(terminal, async ({ connection }) => {
      // There are no values to check, so the role on the collar decides alone.
      await checkCollarRole(connection, collarId, 'DEVICE_MANAGER');
      return change(connection, ServiceHardware.terminal.clearRemoteParameterCommand(connection, collarId));
    });
  }

  static clearAllSchedules(terminal: DeviceReference, collarId: number) {
    return blockerAction(terminal, async ({ connection }) => {
      await checkCollarRole(connection, collarId, 'DEVICE_MANAGER');
      return change(connection, ServiceHardware.terminal.clearAllSchedules(connection, collarId));
    });
  }

  static clearSchedule(terminal: DeviceReference, collarId: number, scheduleType: ScheduleType) {
    return blockerAction(terminal, async ({ connection }) => {
      await checkCollarRole(connection, collarId, 'DEVICE_MANAGER');
      // The type comes from the caller at run time, so an unknown one is refused before it reaches
      // the terminal.
      Check.schedule.known(scheduleType);
      return change(connection, ServiceHardware.terminal.clearSchedule(connection, collarId, scheduleType));
    });
  }

  static getSchedule(terminal: DeviceReference, collarId: number, scheduleType: ScheduleType) {
    return blocker(terminal, async ({ connection }) => {
      await checkCollarRole(connection, collarId, 'READER', 'read');
      Check.schedule.known(scheduleType);
      return ServiceHardware.terminal.getSchedule(connection, collarId, scheduleType);
    });
  }

  /**
   * Stores a schedule for the collar, or removes the one of its type when the rule list is empty.
   * For example, a GPS schedule with rules [] clears the GPS schedule and leaves the other types.
   */
  static setSchedule(terminal: DeviceReference, collarId: number, schedule: ScheduleDto) {
    return blocker(terminal, async ({ connection }) => {
      await checkCollarRole(connection, collarId, 'DEVICE_MANAGER');
      if (isEmptySchedule(schedule)) {
        // Awaited on its own, so that the method answers undefined and not with the result of
        // clearing.
        await change(connection, ServiceHardware.terminal.clearSchedule(connection, collarId, schedule.scheduleType));
        return undefined;
      }
      const context = await QueryHardware.getConnectionContext(collarId);
      // The camera may be one that the collar only learns of with the command that waits beside this schedule.
      const entry = connection.terminal?.find(({ type, deviceId }) => type === 'collar' && deviceId === collarId);
      // A collar without an entry or a waiting command is searched with an empty list.
      const cameraId = await QueryHardware.findCameraId(entry?.writeParameterCommand ?? []);
      // The schedule is checked against the facts of the collar it is meant for, not those of the
      // terminal that carries it.
      await Check.schedule.write(schedule, { cameraId, ...context });
      return change(connection, ServiceHardware.terminal.setSchedule(connection, collarId, schedule));
    });
  }
}
