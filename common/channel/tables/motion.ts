/*
 * Describes the calls for motion sessions and the binary files behind them: scanning, reading,
 * exporting, importing and deleting. `scanFiles` answers nothing, so its outcome has to be fetched
 * with calls such as `getSessions` or `getFiles`. Sessions are deleted by number, files by name.
 */
import type {
  MotionDataRequest,
  MotionDataResponse,
  MotionOffsetRequest,
  MotionOffsetResult,
  RawSectorDto,
} from '../../records/motion/motion-data';
import type {
  MotionBinDto,
  MotionCsvExportOptions,
  MotionSessionDto,
  MotionSessionFilter,
  SharedMotionFileDto,
} from '../../records/motion/motion-file';
import type { SuccessResult } from '../../records/result';
import { type } from '../placeholder';

/**
 * `getData` may answer `undefined`, while `getOffset` and `rawSector` answer a record. To scan one
 * collar without saying anything about metadata, a caller passes `undefined` first, as in
 * `scanFiles(undefined, collarId)`.
 */
export const sharedMotion = () => ({
  collarsWithData: type<() => number[]>(),
  getSessions: type<(filter?: MotionSessionFilter) => MotionSessionDto[]>(),
  deleteSession: type<(id: number) => SuccessResult>(),
  getData: type<(request: MotionDataRequest) => MotionDataResponse | undefined>(),
  getOffset: type<(request: MotionOffsetRequest) => MotionOffsetResult>(),
  scanFiles: type<(deleteMetaData?: boolean, collarId?: number) => void>(),
  csvExport: type<(options: MotionCsvExportOptions) => SuccessResult>(),
  binExport: type<(sessions: MotionSessionDto[]) => SuccessResult>(),
  binImport: type<() => SuccessResult>(),
  rawSector: type<(bin: MotionBinDto, sectorIndex: number) => RawSectorDto>(),
  getFiles: type<() => MotionBinDto[]>(),
  deleteFile: type<(name: string) => SuccessResult>(),
  writeSensorRange: type<(session: MotionSessionDto) => SuccessResult>(),
});

/**
 * Adds the files shared through SharePoint, which are downloaded by name.
 */
export const motion = () => ({
  ...sharedMotion(),
  getSharedFiles: type<() => SharedMotionFileDto[]>(),
  sharepointDownload: type<(name: string) => SuccessResult>(),
});
