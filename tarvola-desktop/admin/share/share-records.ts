import type { MotionBinDto } from '#common/records/motion/motion-file';

export interface SharedBinDto
  extends
    Pick<MotionBinDto, 'name' | 'collarId' | 'dataType'>,
    Partial<Omit<MotionBinDto, 'name' | 'collarId' | 'dataType'>> {
  isShared?: boolean;
}

export interface SharepointFileDto {
  /** Ends in ".zst" when the library holds the file compressed. */
  name: string;
  createdDateTime?: string;
  /** A JSON text that may carry `numberOfSectors`. */
  description?: string;
}

export interface TransferStatus {
  status: string;
  /** Only SharePoint transfers report it. */
  percent?: number;
  error?: string;
}

export interface CalibrationQuery {
  collarId?: number;
  accSessionId?: number;
  magSessionId?: number;
}
