import type { ChunkPlan } from '../process/chunk-records';
import { ProcessImportService, type SegmentChunks } from '../process/process-import.service';

const CHUNKS_PER_WAVE = 24;

/**
 * The planned chunks that are not at hand, each once. Workers that would be left idle get the chunks that follow,
 * which the next batch of segments is going to need.
 */
export function missingChunks(plan: SegmentChunks, atHand: ReadonlyMap<string, unknown>, threads: number): ChunkPlan[] {
  const { ranges, allMaxEndIndex, sectorAmount } = plan;
  const missing = new Map<string, ChunkPlan>();
  let furthest = 0;
  const need = (chunk: ChunkPlan) => {
    if (!atHand.has(chunk.key)) missing.set(chunk.key, chunk);
    furthest = Math.max(furthest, chunk.index + sectorAmount);
  };
  ranges.flat().forEach(need);
  while (missing.size > 0 && missing.size < threads && furthest + sectorAmount <= allMaxEndIndex) {
    need(ProcessImportService.chunkAt(furthest, allMaxEndIndex));
  }
  return [...missing.values()];
}

/**
 * At least one wave, even an empty one. The segments that a wave completes are summed up before the next is computed,
 * so that a month takes no more memory than a day.
 */
export function inWaves(chunks: ChunkPlan[], threads: number): ChunkPlan[][] {
  const workers = Math.max(1, Math.ceil(threads) || 1);
  const size = workers * Math.ceil(CHUNKS_PER_WAVE / workers);
  const length = Math.max(1, Math.ceil(chunks.length / size));
  return Array.from({ length }, (_, wave) => chunks.slice(wave * size, (wave + 1) * size));
}

/** Lets go of the chunks that none of the ranges lists. */
export function dropUnneeded(atHand: Map<string, unknown>, ranges: ChunkPlan[][]): void {
  const needed = new Set(ranges.flat().map(({ key }) => key));
  for (const key of atHand.keys()) if (!needed.has(key)) atHand.delete(key);
}
