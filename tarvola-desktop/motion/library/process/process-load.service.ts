import { AttitudeService } from '../attitude/attitude.service';
import { CalibrationState } from '../calibration/calibration-state';
import { AttitudeConfig } from '../config/attitude.config';
import type { XY } from '../foundation/types';
import { attitudeIndex, positionIndex, velocitorIndex } from './bins';
import type { ChunkInput } from './chunk-records';
import { ProcessService } from './process.service';

/** What stays the same from one zoom level to the next. */
interface CachedLoadChunk {
  distanceVector: XY;
  position: Uint16Array;
  velocitor: Uint8Array;
  rollData: Float32Array;
  pitchData: Float32Array;
}

/** The steps of a chunk with the cell of the load grid that each belongs in. */
export interface LoadChunk {
  distanceVector: XY;
  index: { position: Uint16Array; velocitor: Uint8Array; roll: Uint8Array; pitch: Uint8Array };
}

/** Empty when there is no second zoom level to keep anything for. */
function currentKey(): string {
  if (!AttitudeConfig.enabled || AttitudeConfig.zoom.count <= 0) return '';
  const { startTime, endTime, current } = CalibrationState;
  return [startTime, endTime, current.accSession.binFilePath].join(':');
}

function binned({ distanceVector, position, velocitor, rollData, pitchData }: CachedLoadChunk): LoadChunk {
  const { window } = AttitudeService;
  const roll = attitudeIndex(rollData, window.roll, CalibrationState.zoom);
  const pitch = attitudeIndex(pitchData, window.pitch, CalibrationState.zoom);
  return { distanceVector, index: { position, velocitor, roll, pitch } };
}

/** Bins the chunks of the load pass, and keeps them so that later zoom levels need not read the files again. */
export class ProcessLoadService {
  private static cachedChunks: CachedLoadChunk[] = [];
  private static cacheKey = '';
  private static shouldRecordCache = false;

  static do(data: ChunkInput): LoadChunk {
    const smoothed = ProcessService.do(data);
    const { time, avVedba } = smoothed;
    const distanceVector = ProcessService.distanceVector(smoothed, ProcessService.stepLengths(smoothed));
    const { roll, pitch } = ProcessService.attitude(smoothed);
    const position = positionIndex(time, CalibrationState.positions);
    const chunk = { distanceVector, position, velocitor: velocitorIndex(avVedba), rollData: roll, pitchData: pitch };
    if (ProcessLoadService.shouldRecordCache) ProcessLoadService.cachedChunks.push(chunk);
    return binned(chunk);
  }

  /** False when the files have to be read. */
  static runFromCache(onChunk: (chunk: LoadChunk) => void): boolean {
    const { cachedChunks, cacheKey } = ProcessLoadService;
    if (CalibrationState.zoom <= 1 || cachedChunks.length === 0 || cacheKey !== currentKey()) return false;
    for (const chunk of cachedChunks) onChunk(binned(chunk));
    const { factor, count } = AttitudeConfig.zoom;
    if (CalibrationState.zoom >= factor ** count) ProcessLoadService.clearCache();
    return true;
  }

  static startCache(): void {
    ProcessLoadService.cachedChunks = [];
    ProcessLoadService.cacheKey = currentKey();
    ProcessLoadService.shouldRecordCache = ProcessLoadService.cacheKey !== '';
  }

  static endCache(): void {
    ProcessLoadService.shouldRecordCache = false;
  }

  static clearCache(): void {
    ProcessLoadService.cachedChunks = [];
    ProcessLoadService.cacheKey = '';
    ProcessLoadService.endCache();
  }
}
