import { ConnectionService } from './connections/connection.service';
import { ReadServiceHardware } from './facade/read-service.hardware';

/** What the shell's provider offers of the device sessions to the libraries below them, as `Lib.provider.devices`. */
export const providerDevices = {
  start: () => ConnectionService.start(),
  reloadDatabaseDevices: () => ConnectionService.reloadDatabaseDevices(),
  read: ReadServiceHardware,
};
