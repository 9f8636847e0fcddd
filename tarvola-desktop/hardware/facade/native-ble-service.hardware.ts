/*
 * Passes the controls of the own adapter through to its interface, and reads telemetry and
 * schedules with frames that `CommandHardware` builds and parses. Each read greets the device with
 * `hello`, sends its request as a multi-part command and parses the joined answer. The class holds
 * no state; subscriptions go back to the caller, who has to end them.
 */
import type { DeviceConnection } from '#common/records/devices/connection';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { DeviceTelemetry } from '#desktop/hardwareInterop/contract/records';
import { RevertHardware } from '../conversion/revert.hardware';
import type { Subscription } from '../driver-call';
import { CommandHardware } from '../frames/command.hardware';
import type { BleDevice } from '../frames/frame';
import { NativeBleInterfaceHardware } from '../interface/native-ble-interface.hardware';

/**
 * `isUser` shapes the request and also the parsing, so both must be given the same value.
 */
async function readTelemetry(device: BleDevice, isUser: boolean) {
  const command = CommandHardware.ble.readDeviceTelemetry(device, isUser);
  return CommandHardware.bleParse.telemetry(await NativeBleInterfaceHardware.multiCommand(command), isUser);
}

/** The controls of the own adapter, and reads over it in the shell's own frames, which bypass the driver module. */
export class NativeBleServiceHardware {
  static startScan(): Promise<void> {
    return NativeBleInterfaceHardware.startScan();
  }

  static stopScan(): void {
    NativeBleInterfaceHardware.stopScan();
  }

  static getAvailability(): boolean {
    return NativeBleInterfaceHardware.isAvailable();
  }

  static onAvailabilityChange(handler: (isAvailable: boolean) => unknown): Subscription {
    return NativeBleInterfaceHardware.onAvailabilityChange(handler);
  }

  static getOn(): boolean {
    return NativeBleInterfaceHardware.isOn();
  }

  static onTurned(handler: (isOn: boolean) => unknown): Subscription {
    return NativeBleInterfaceHardware.onTurned(handler);
  }

  static async hello(device: BleDevice): Promise<void> {
    await NativeBleInterfaceHardware.command(CommandHardware.ble.hello(device));
  }

  /**
   * Resolves the record first, so that a provisional identity is used where the adapter has noted
   * one.
   */
  static async readConnection(connection: DeviceConnection): Promise<DeviceTelemetry> {
    return NativeBleServiceHardware.readDevice(RevertHardware.connectionToDevice(connection));
  }

  static async readDevice(device: BleDevice): Promise<DeviceTelemetry> {
    await NativeBleServiceHardware.hello(device);
    // The two awaits run in order: the factory answer is complete before the user request goes
    // out, so the requests do not overlap on the link.
    return { factory: await readTelemetry(device, false), user: await readTelemetry(device, true) };
  }

  static async readSchedule(device: BleDevice, type: ScheduleType, isUser: boolean): Promise<ScheduleDto> {
    // Built before the greeting, so if building fails, nothing is sent.
    const buffer = CommandHardware.ble.readSchedule(device, type, isUser);
    await NativeBleServiceHardware.hello(device);
    const payload = await NativeBleInterfaceHardware.multiCommand({ device, buffer });
    return CommandHardware.bleParse.schedule(payload, type, isUser);
  }
}
