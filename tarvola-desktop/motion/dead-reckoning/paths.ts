import { setImmediate } from 'node:timers/promises';
import { ErrorEnum } from '#common/error.enum';
import type { DrCalibrationDto } from '#common/records/motion/calibration';
import type { DrPathDto, DrPositionDto, DrResolution } from '#common/records/motion/dead-reckoning';
import type { DrSegmentDto } from '#common/records/motion/segment';
import { Check } from '#desktop/database/checks/check';
import { FileUtil } from '#desktop/support/file.util';
import { SortUtil } from '#desktop/support/sort.util';
import type { DeadReckoningSettings } from '../library/config/dead-reckoning.config';
import { DeadReckoningEndpoint } from '../library/dead-reckoning.endpoint';
import { type Calibration, DrQueryService } from './dr-query.service';

/** A stored path between two fixes. */
interface Stretch {
  fixes: DrPositionDto[];
  segments: DrSegmentDto[];
}

/** A calibration with its fixes. */
export interface Track {
  calibration: Calibration;
  fixes: DrPositionDto[];
}

/** A path belongs to the fixes that its calibration was made with. Others of the same time may have come since. */
export async function trackOf(calibration: Calibration): Promise<Track> {
  const { collarId, startDate, endDate, fixTimes } = calibration;
  const own = fixTimes && new Set(fixTimes);
  const fixes = await DrQueryService.getPositions(collarId, startDate, endDate);
  return { calibration, fixes: fixes.filter(({ acquisitionTime }) => own?.has(acquisitionTime) ?? true) };
}

function stretchesBetween(positions: DrPositionDto[], segments: DrSegmentDto[]): Stretch[] {
  const own = new Set(segments.flatMap((it) => [it.startPosition.acquisitionTime, it.endPosition.acquisitionTime]));
  const fixes = SortUtil.byDate(
    positions.filter(({ acquisitionTime }) => own.has(acquisitionTime)),
    ({ acquisitionTime }) => acquisitionTime,
  );
  return fixes.slice(1).map((end, index) => ({
    fixes: [fixes[index], end],
    segments: segments.filter(
      ({ startPosition, endPosition }) =>
        startPosition.acquisitionTime >= fixes[index].acquisitionTime &&
        endPosition.acquisitionTime <= end.acquisitionTime,
    ),
  }));
}

/** The stored paths, each closed onto its own fixes or, when some are given, onto those alone. */
export async function storedPaths(calibration: Calibration, positions: DrPositionDto[]): Promise<DrPathDto[]> {
  const stored = await DrQueryService.getData(calibration.id);
  const stretches =
    positions.length < 2
      ? stored.map((segment) => ({ fixes: [segment.startPosition, segment.endPosition], segments: [segment] }))
      : stretchesBetween(positions, stored);
  const paths: DrPathDto[] = [];
  for (const { fixes, segments } of stretches.filter((stretch) => stretch.segments.length > 0)) {
    const { bin = [] } = await DeadReckoningEndpoint.correct(fixes, segments, calibration);
    paths.push(...bin.slice(0, 1));
    // The correction computes on this thread, and a month has thousands of segments.
    await setImmediate();
  }
  return paths;
}

/** Computes `count` segments afresh, at the wanted resolution and with statistics. */
export async function pathsWithStats(track: Track, first: number, count: number, resolution: DrResolution) {
  const { calibration } = track;
  const recordings = [calibration.accSession, calibration.magSession];
  const areThere = recordings.every(({ binFilePath }) => FileUtil._exists(binFilePath));
  Check.do(areThere, ErrorEnum.NO_RECORDING);
  const flags = { vedba: true, roll: true, pitch: true, heading: true };
  const statsConfig: DeadReckoningSettings = {
    ...calibration.correctionConfig,
    resolution,
    stats: { enabled: true, onlyAtGps: false, movementQualifierInMeterPerSecond: 0.5, flags },
  };
  const fixes = track.fixes.slice(first, first + count + 1);
  const segments = await DeadReckoningEndpoint.deadReckoningData(fixes, track.fixes, calibration, statsConfig);
  if (segments.length === 0) return [];
  return (await DeadReckoningEndpoint.correct(fixes, segments, calibration, statsConfig)).bin ?? [];
}

/** `count` segments after the first `skip`, counting through the calibrations by what they have stored. */
export async function pathPage(
  calibrations: DrCalibrationDto[],
  skip: number,
  count: number,
  resolution: DrResolution,
) {
  const paths: DrPathDto[] = [];
  let first = skip;
  let wanted = count;
  for (const { id, dataCount = 0 } of calibrations) {
    if (wanted <= 0) break;
    if (first >= dataCount) {
      first -= dataCount;
      continue;
    }
    const track = await trackOf(Check.found(await DrQueryService.getCalibrationById(id)));
    const taken = Math.min(wanted, track.fixes.length - 1 - first);
    if (taken > 0) {
      paths.push(...(await pathsWithStats(track, first, taken, resolution)));
      wanted -= taken;
    }
    first = 0;
  }
  return paths;
}
