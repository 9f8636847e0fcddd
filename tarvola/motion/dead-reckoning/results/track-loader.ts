/*
 * Turns requests for sessions into tracks that the map can draw. For each request it walks through
 * the calibrations that overlap the window, takes their paths from the cache or the control
 * service, and then drops the paths outside the window. The calls run one after another, so an
 * abort stops those still to come. Cached paths cover the whole calibration whatever the window
 * is, so zooming within one needs no new call.
 */
import { inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { DrCalibrationDto } from '#common/records/motion/calibration';
import type { DrPositionDto } from '#common/records/motion/dead-reckoning';
import { spanOf, type TimeSpan, type TimeWindow, toSpan, windowOf } from '../../time/time-span';
import { DeadReckoningControlService } from '../dead-reckoning-control.service';
import { fixesWithin, timeOf } from '../fixes';
import type { CollarTrack } from '../geometry/collar-track';
import { type DrPathSegment, extractPathSegments, type PathLine, pathLineOf } from '../geometry/path-line';
import { formatCollarLabel, type ShownSession } from './comparison';

/** One path between two fixes, and their times. */
interface PathItem extends TimeSpan {
  line: PathLine;
  segments: DrPathSegment[];
}

export interface TrackRequest extends ShownSession {
  isCompare: boolean;
  window?: TimeWindow;
  skippedTimes?: ReadonlySet<string>;
}

/** Fetches corrected paths one calibration at a time, and keeps them until the work changes that calibration. */
export class TrackLoader {
  private readonly control = inject(DeadReckoningControlService);
  private readonly cache = new Map<string, { version: string; items: PathItem[] }>();

  /** Sessions without a path give no track. After an abort nothing more is asked for. */
  async load(requests: readonly TrackRequest[], abort: AbortSignal): Promise<CollarTrack[]> {
    const tracks: CollarTrack[] = [];
    for (const request of requests) {
      // Infinite ends let every calibration and path through the comparisons below.
      const span = request.window ? toSpan(request.window) : { start: -Infinity, end: Infinity };
      let items: PathItem[] = [];
      for (const calibration of request.session.calibrations) {
        const { start, end } = spanOf(calibration);
        // A call already under way when the abort comes still finishes and fills the cache. A
        // calibration that only touches the window passes here, but its paths are dropped by the
        // stricter filter below.
        if (!abort.aborted && end >= span.start && start <= span.end) {
          items = items.concat(await this.itemsOf(calibration, request));
        }
      }
      // A window may begin or end inside a path, at a fix that has come since.
      items = items.filter(({ start, end, line }) => line.length > 0 && start < span.end && end > span.start);
      if (items.length === 0) continue;
      tracks.push({
        collarLabel: formatCollarLabel(request.session),
        collarColor: request.color,
        isCompare: request.isCompare,
        lines: items.map(({ line }) => line),
        segments: items.flatMap(({ segments }) => segments),
      });
    }
    return tracks;
  }

  /**
   * Gives the paths between the kept fixes of one calibration, whether or not they lie in the
   * requested window.
   */
  private async itemsOf(calibration: DrCalibrationDto, { fixes, skippedTimes }: TrackRequest): Promise<PathItem[]> {
    const isSkipped = ({ acquisitionTime }: DrPositionDto) => skippedTimes?.has(acquisitionTime);
    const ownFixes = fixesWithin(fixes, windowOf(calibration));
    const kept = ownFixes
      .filter((fix) => !isSkipped(fix))
      .map(({ latitude, longitude, acquisitionTime }) => ({ latitude, longitude, acquisitionTime }));
    // A path needs a fix at each end, so there is nothing to ask for.
    if (kept.length < 2) return [];

    // Each choice of left-out fixes has its own entry: calibration 7 without fixes at 1000 and
    // 3000 is stored as "7,1000,3000", and with all fixes as "7". Switching evaluation on and off
    // can thus reuse both.
    const key = [calibration.id, ...ownFixes.filter(isSkipped).map(timeOf)].join();
    // Changes as the calibration is worked on. It is not part of the key, so newer paths replace
    // the outdated ones instead of piling up beside them.
    const version = [calibration.refineSteps.length, calibration.dataCount, calibration.cost2].join();
    const cached = this.cache.get(key);
    if (cached?.version === version) return cached.items;

    const paths = await firstValueFrom(this.control.getPaths(calibration.id, kept));
    const items = paths.map((path) => {
      const line = pathLineOf(path);
      return {
        line,
        segments: extractPathSegments(line),
        start: timeOf(path.startPosition),
        end: timeOf(path.endPosition),
      };
    });
    // Reached only when the call succeeded, so a failed one is asked again next time.
    this.cache.set(key, { version, items });
    return items;
  }
}
