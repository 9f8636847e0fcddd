import type { ChunkPlan } from '../process/chunk-records';
import { ProcessImportService, type SegmentChunks } from '../process/process-import.service';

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
