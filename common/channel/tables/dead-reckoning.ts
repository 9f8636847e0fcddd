/*
 * Describes the calls for dead reckoning sessions: storing them, computing their paths, reading
 * the results page by page and exporting them. `work`, `generate` and `cancel` answer nothing, so
 * the state of a computation has to come from `status` or from the `onStatus` listener, which both
 * use the same record.
 */
import type { FixDto } from '../../records/events/position';
import type { DrCalibrationDto } from '../../records/motion/calibration';
import type {
  DrCsvExportRequest,
  DrPathDto,
  DrPositionDto,
  DrResolution,
  DrSessionDto,
  DrStatusDto,
} from '../../records/motion/dead-reckoning';
import type { SuccessResult } from '../../records/result';
import { type } from '../placeholder';

/**
 * `getData` and `getDataCount` take only the session fields they need, so a caller can pass a
 * partial session. `getData` can answer `undefined`, which a caller must tell apart from an empty
 * list.
 */
export const sharedDeadReckoning = () => ({
  getPaths: type<(calibrationId: number, positions?: DrPositionDto[]) => DrPathDto[]>(),
  getCalibrationById: type<(id: number) => DrCalibrationDto | undefined>(),
  get: type<() => DrSessionDto[]>(),
  add: type<(session: DrSessionDto, useDeployment?: boolean) => SuccessResult>(),
  delete: type<(session: DrSessionDto) => SuccessResult>(),
  work: type<(session: DrSessionDto) => void>(),
  generate: type<(session: DrSessionDto) => void>(),
  status: type<() => DrStatusDto>(),
  cancel: type<() => void>(),
  getData:
    type<
      (
        session: Pick<DrSessionDto, 'collarId' | 'calibrations'>,
        pageIndex: number,
        resolution: DrResolution,
        gpsFixesPerPage?: number,
      ) => DrPathDto[] | undefined
    >(),
  getDataCount: type<(session: Pick<DrSessionDto, 'calibrations'>) => number>(),
  csvExport: type<(options: DrCsvExportRequest) => SuccessResult>(),
});

/**
 * Adds the GPS positions of a collar's time span to the shared calls.
 */
export const deadReckoning = () => ({
  ...sharedDeadReckoning(),
  getPositions: type<(span: Pick<DrSessionDto, 'collarId' | 'startDate' | 'endDate'>) => FixDto[]>(),
});

/**
 * Takes the same record that `status` answers, so one handler can serve both.
 */
export const onDeadReckoning = () => ({
  onStatus: type<(status: DrStatusDto) => void>(),
});
