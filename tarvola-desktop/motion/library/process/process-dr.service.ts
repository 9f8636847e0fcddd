import { AttitudeService } from '../attitude/attitude.service';
import type { CalibrationResult } from '../calibration/calibration-result';
import { CalibrationState } from '../calibration/calibration-state';
import { DeadReckoningConfig } from '../config/dead-reckoning.config';
import type { PathEntries } from '../paths/dr-data';
import { ownBuffers } from '../thread/own-buffers';
import type { ChunkInput, ChunkRecord } from './chunk-records';
import { Compaction } from './compaction';
import { ProcessService } from './process.service';
import { applySpeedFactors } from './speed-factors';

/** Turns chunks into steps in metres, keeps them for neighbouring segments, and sums them into path entries. */
export class ProcessDrService {
  /** In the order of insertion. */
  static readonly chunkCache = new Map<string, ChunkRecord>();
  private static cacheKey = '';
  private static compaction?: Compaction;

  static computeChunk(data: ChunkInput): ChunkRecord {
    const smoothed = ProcessService.do(data);
    const { time, vedba } = smoothed;
    const distance = ProcessService.stepLengths(smoothed);
    const velocitors = Float64Array.from(CalibrationState.optimize.velocitors);
    applySpeedFactors(distance, smoothed, AttitudeService.window, velocitors);
    const pathVector = ProcessService.distanceVector(smoothed, distance);
    // A step against the heading has had a negative length so far.
    for (let i = 0; i < distance.length; i++) distance[i] = Math.abs(distance[i]);
    if (!DeadReckoningConfig.stats.enabled) return { pathVector, time, distance };
    const [headingX, headingY] = ProcessService.heading(smoothed);
    const stats = { ...ProcessService.attitude(smoothed), vedba: vedba.slice(), headingX, headingY };
    return { pathVector, time, distance, stats };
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
}
