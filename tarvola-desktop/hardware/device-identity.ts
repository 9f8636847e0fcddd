import type { ConnectionType } from '#common/records/enumerations/connection';

/** A device as a link reports it, before it has been read. */
export interface DeviceIdentity {
  id: number;
  deviceClassIdentifier: number;
  deviceTypeIdentifier: number;
  connectionType: ConnectionType;
}
