import type { DeviceClassDto, DeviceTypeDto, PcbIdentity, PcbTypeDto } from '../catalogue/device-type';
import type { BootloaderVersionDto, FirmwareVersionDto, VersionDto } from '../catalogue/firmware';
import type { ParameterConfigDto } from '../catalogue/parameter';
import type { ConnectionType } from '../enumerations/connection';
import type { ItemTarget } from '../enumerations/item';
import type { ScheduleType } from '../enumerations/schedule';
import type { DeviceDto, DeviceItemDto } from '../items/device';
import type { AvailableDataEntry } from './device-data';
import type { TerminalEntry } from './terminal';

/** How a page names a connected device; the shell looks the live connection up by these two fields. */
export interface DeviceReference {
  deviceId: number;
  deviceType?: Pick<DeviceTypeDto, 'id'>;
}

export interface ConnectionAccess {
  read: boolean;
  write: boolean;
  /** What is read from the device goes to the cloud. */
  upload: boolean;
}

/** A version that a device reports. It has no `id` when the catalogue does not know it. */
export type ReportedVersion<Dto extends VersionDto> = Omit<Dto, 'id'> & { id?: string };

/** A locally connected device. Placeholders, and devices that the user may not read, carry only the first fields. */
export interface DeviceConnection extends DeviceReference, Partial<ConnectionAccess> {
  /** A development record of the pages, of which the shell knows nothing. */
  mock?: boolean;
  type: ConnectionType;
  deviceType?: DeviceTypeDto;
  deviceClass?: Pick<DeviceClassDto, 'identifier'> & Partial<DeviceClassDto>;
  /** Null for an unsupported device. */
  deviceItem?: ItemTarget | null;
  /** When this record was built. */
  time?: string;

  isBootloader?: boolean;
  isLoading?: boolean;
  isNotLoaded?: boolean;
  isUnsupported?: boolean;
  isBluetoothLost?: boolean;

  pcbType?: PcbIdentity & Partial<PcbTypeDto>;
  bootloaderVersion?: ReportedVersion<BootloaderVersionDto>;
  firmwareVersion?: ReportedVersion<FirmwareVersionDto>;
  newestFirmwareVersion?: FirmwareVersionDto;
  /** Newest first. */
  newerFirmwareVersions?: FirmwareVersionDto[];
  availableFirmwareVersions?: FirmwareVersionDto[];

  /** Indexed by subsystem identifier. */
  userSubsystemVisibility?: boolean[];
  mainVoltage?: number;
  backupVoltage?: number;
  deviceTime?: string;
  deviceState?: 'Active' | 'Inactive';
  isCameraModeOn?: boolean;
  isVirtualFenceModeOn?: boolean;
  isProximityModeOn?: boolean;
  availableData?: AvailableDataEntry[];
  cameraId?: number;
  camera?: DeviceDto;
  writeableParameters?: ParameterConfigDto[];
  writeableSchedules?: ScheduleType[];

  /** The device as the local database holds it. */
  device?: DeviceItemDto;
  /** What a handheld terminal or release transmitter has stored. */
  terminal?: TerminalEntry[];
}
