import type { DeviceFeature } from '../enumerations/catalogue';

export interface Version {
  major: number;
  minor: number;
  release: number;
}

export interface VersionDto {
  id: string;
  version: Version;
  addedDeviceFeatures?: DeviceFeature[];
  removedDeviceFeatures?: DeviceFeature[];
}

export interface FirmwareVersionDto extends VersionDto {
  firmwareClassId?: string;
  binarySize?: number;
  /** A version without a checksum has no image. */
  binaryChecksum?: string;
  releaseDate?: string;
  officialChangelog?: string;
  releaseForCustomer?: boolean;
  availableDeviceFeatures?: DeviceFeature[];
}

export interface BootloaderVersionDto extends VersionDto {
  deviceTypeId?: string;
}

/** A line of firmware, with the device types and board generations that it fits. */
export interface FirmwareClassDto {
  id: string;
  firmwareClass: number;
  firmwareClassVersion: number;
  pcbMajorVersions: number[];
  deviceTypeIds: string[];
  isDeleted?: boolean | null;
}
