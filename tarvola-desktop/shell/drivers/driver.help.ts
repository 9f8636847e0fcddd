import { ErrorEnum } from '#common/error.enum';
import { DriverRequestType } from '#common/records/enumerations/connection';
import { Check } from '#desktop/database/checks/check';

/** How Windows names the devices that each driver serves. */
const deviceIdentifiers: Record<DriverRequestType, string> = {
  OrbethCollar: 'VID_274E&PID_C050',
  BluetoothStick: 'VID_274E&PID_C020',
  RemoteStick: 'VID_274E&PID_C000',
  ReleaseTransmitterDevice: 'VID_274E&PID_C012',
  HandheldTerminalDevice: 'VID_274E&PID_C011',
  Ftdi: 'VID_0403&PID_',
};

export class DriverHelp {
  static availableDrivers(): DriverRequestType[] {
    return Object.values(DriverRequestType);
  }

  static isAvailable(type: DriverRequestType): boolean {
    return DriverHelp.availableDrivers().includes(type);
  }

  static checkAvailable(type: DriverRequestType): void {
    Check.do(DriverHelp.isAvailable(type), ErrorEnum.DRIVER_NOT_AVAILABLE);
  }

  static fileName(type: DriverRequestType): string {
    return `${type}DriverSetup.exe`;
  }

  /** The drivers of the devices that a Windows device listing names. */
  static driversOf(deviceListing: string): DriverRequestType[] {
    return DriverHelp.availableDrivers().filter((type) =>
      deviceListing.toUpperCase().includes(deviceIdentifiers[type]),
    );
  }
}
