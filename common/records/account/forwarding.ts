export interface MovebankDeviceDto {
  idDevice: number;
  forwardData?: boolean;
  creationTimestamp?: string;
  highestUploadId?: number;
  uploadedDataCount?: number;
}

export interface MovebankAccountDto {
  /** Absent for a user without an account. */
  movebankUsername?: string;
  deviceList?: MovebankDeviceDto[];
}

/** The ArcGIS project into which the cloud forwards the data of some collars. */
export interface EsriProjectDto {
  url?: string;
  deviceIds?: number[];
}
