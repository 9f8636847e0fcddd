/*
 * Writes the paths of a session to a CSV file in small batches. The calibrations that touch the
 * requested range are turned into sections of segments, and each batch of a section is computed,
 * formatted and appended before the next one starts. One ExportRows serves the whole export and
 * remembers where the last row ended, so the batches must stay in order of time. Cancelling works
 * through a static flag that makes the next check throw.
 */
import { appendFile } from 'node:fs/promises';
import { ErrorEnum } from '#common/error.enum';
import type { DrCsvExportRequest } from '#common/records/motion/dead-reckoning';
import { Check } from '#desktop/database/checks/check';
import { FileUtil } from '#desktop/support/file.util';
import { SortUtil } from '#desktop/support/sort.util';
import { DeadReckoningEndpoint } from '../library/dead-reckoning.endpoint';
import { storeLock } from '../store/store-access';
import { DrQueryService } from './dr-query.service';
import { ExportRows } from './export-rows';
import { pathsWithStats, type Track, trackOf } from './paths';

/**
 * Segments computed under one hold of the store lock. A section of 20 is done as 8, 8 and 4.
 */
const BATCH_SIZE = 8;

/** The segments of a calibration from fix `start` to fix `end`. */
interface Section {
  track: Track;
  start: number;
  /**
   * Exclusive: segment i leads from fix i to fix i + 1, so four fixes give at most the segments 0
   * to 2.
   */
  end: number;
}

/** Writes the paths of a session as a table, computing them as the results page does. */
export class DrExportService {
  /** Set to stop the running export. */
  static cancel = false;

  static async do(request: DrCsvExportRequest, path: string, onProgress: (percent: number) => void): Promise<void> {
    // The flag stays set after a cancelled export and would stop the next one at once.
    DrExportService.cancel = false;
    const calibrationIds = chooseCalibrations(request);
    // Comes before the file is created, so a request that matches no calibration leaves no file.
    Check.do(calibrationIds.length > 0, ErrorEnum.NOT_FOUND);
    const rows = new ExportRows(request);
    FileUtil.initFile(path, rows.header());

    const sections = await DrExportService.plan(calibrationIds, request);
    const total = sections.reduce((sum, { start, end }) => sum + end - start, 0);
    let done = 0;
    for (const { track, start, end } of sections) {
      for (let first = start; first < end; first += BATCH_SIZE) {
        DrExportService.stopWhenCancelled();
        const count = Math.min(BATCH_SIZE, end - first);
        // The calibration is read anew, because it knows the present paths of its recordings.
        const paths = await storeLock.run(async () => {
          const calibration = Check.found(await DrQueryService.getCalibrationById(track.calibration.id));
          return pathsWithStats({ ...track, calibration }, first, count, request.resolution);
        });
        // Asked again because a cancel may arrive during the computation; nothing more is appended
        // then.
        DrExportService.stopWhenCancelled();
        await appendFile(path, rows.lines(paths));
        done += count;
        // Held at 99 until the loop is over: 1992 of 2000 segments would already round to 100.
        onProgress(Math.min(99, Math.round((100 * done) / total)));
      }
    }
    DeadReckoningEndpoint.clearCache();
    onProgress(100);
  }

  private static async plan(calibrationIds: number[], request: DrCsvExportRequest): Promise<Section[]> {
    const sections: Section[] = [];
    for (const id of calibrationIds) {
      DrExportService.stopWhenCancelled();
      const calibration = await DrQueryService.getCalibrationById(id);
      // A calibration that was deleted after the session was read is skipped here.
      if (calibration) sections.push(sectionOf(await trackOf(calibration), request));
    }
    return sections.filter(({ start, end }) => start < end);
  }

  private static stopWhenCancelled(): void {
    Check.do(!DrExportService.cancel, ErrorEnum.CANCEL);
  }
}

function chooseCalibrations({ session, startDate, endDate }: DrCsvExportRequest): number[] {
  // The order by start is what ExportRows expects. A calibration that only touches the range at a
  // bound is left out.
  return SortUtil.byDate([...(session.calibrations ?? [])], (it) => it.startDate)
    .filter((it) => it.dataCount > 0 && (!startDate || it.endDate > startDate) && (!endDate || it.startDate < endDate))
    .map(({ id }) => id);
}

/** It includes the segments in which the range begins and ends. */
function sectionOf(track: Track, { startDate, endDate }: DrCsvExportRequest): Section {
  const times = track.fixes.map(({ acquisitionTime }) => Date.parse(acquisitionTime));
  // With hourly fixes from 0:00 to 3:00 and a range from 1:30 to 2:30, this finds fixes 1 and 3,
  // hence segments 1 and 2. ExportRows later drops the points outside the range.
  const before = startDate ? times.findLastIndex((time) => time < Date.parse(startDate)) : -1;
  const after = endDate ? times.findIndex((time) => time > Date.parse(endDate)) : -1;
  return { track, start: Math.max(0, before), end: after < 0 ? times.length - 1 : after };
}
