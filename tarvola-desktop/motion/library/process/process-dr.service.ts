import { AttitudeService } from '../attitude/attitude.service';
import { XYDataCalc } from '../calc/xy-data.calc';
import { CalibrateService } from '../calibration/calibrate.service';
import type { CalibrationResult } from '../calibration/calibration-result';
import { DeadReckoningConfig } from '../config/dead-reckoning.config';
import { OptimizeConfig } from '../config/optimize.config';
import type { XY } from '../foundation/types';
import type { PathEntries } from '../paths/dr-data';
import { ownBuffers } from '../thread/own-buffers';
import { velocitorIndex } from './bins';
import type { ChunkInput, ChunkRecord, ProcessedChunk } from './chunk-records';
import { Compaction } from './compaction';
import { ProcessService } from './process.service';

/** Turns chunks into steps in metres, keeps them for neighbouring segments, and sums them into path entries. */
export class ProcessDrService {
  /** In the order of insertion. */
  static readonly chunkCache = new Map<string, ChunkRecord>();
  private static cacheKey = '';
  private static compaction?: Compaction;

  static computeChunk(data: ChunkInput): ChunkRecord {
    const processed = ProcessService.do(data);
    const { time, roll, pitch, vedba, heading } = processed;
    const pathVector = ProcessDrService.pathVector(processed);
    const chunk = { pathVector, time, distance: XYDataCalc.magnitude(pathVector) };
    if (!DeadReckoningConfig.stats.enabled) return chunk;
    return { ...chunk, stats: { roll, pitch, vedba, headingX: heading[0], headingY: heading[1] } };
  }

  static compactChunk(chunk: ChunkRecord, isLastInSegment = false): PathEntries {
    ProcessDrService.compaction ??= new Compaction();
    return ProcessDrService.compaction.compact(chunk, isLastInSegment);
  }

  /** Drops the entry that is carried from chunk to chunk. */
  static reset(): void {
    ProcessDrService.compaction = undefined;
  }

  /** Empties the cache when anything that its chunks depend on has changed. */
  static ensureCache({ accSession, magSession, sample, locals, attitude, optimize, config }: CalibrationResult): void {
    // A session grows with its file, which changes the chunks at its end.
    const sessions = [accSession, magSession].map((session) => [
      session.binFilePath,
      session.startSector,
      session.endSector,
    ]);
    const fit = [sample, locals, attitude, optimize?.angle, [...(optimize?.velocitors ?? [])]];
    const key = JSON.stringify([sessions, fit, config, DeadReckoningConfig.stats.enabled]);
    if (key !== ProcessDrService.cacheKey) ProcessDrService.chunkCache.clear();
    ProcessDrService.cacheKey = key;
  }

  static trimCache(maxSize = 16): void {
    const { chunkCache } = ProcessDrService;
    for (const key of chunkCache.keys()) if (chunkCache.size > maxSize) chunkCache.delete(key);
  }

  static transferList({ pathVector, time, distance, stats }: ChunkRecord): ArrayBuffer[] {
    return ownBuffers([...pathVector, time, distance, ...(stats ? Object.values(stats) : [])]);
  }

  /** In place: applies the speed factors, and drops what is too calm or outside the attitude window. */
  private static pathVector({ distanceVector, avVedba, roll, pitch }: ProcessedChunk): XY {
    const { velocitors } = CalibrateService.optimize;
    const { min: minRoll, max: maxRoll } = AttitudeService.window.roll;
    const { min: minPitch, max: maxPitch } = AttitudeService.window.pitch;
    const { maxSteps } = OptimizeConfig.velocitor;
    const bins = velocitorIndex(avVedba);
    const [x, y] = distanceVector;
    for (let i = 0; i < bins.length; i++) {
      if (
        bins[i] === maxSteps ||
        roll[i] < minRoll ||
        roll[i] > maxRoll ||
        pitch[i] < minPitch ||
        pitch[i] > maxPitch
      ) {
        x[i] = y[i] = 0;
      } else {
        x[i] *= velocitors[bins[i]];
        y[i] *= velocitors[bins[i]];
      }
    }
    return distanceVector;
  }
}
