import { readFile } from 'node:fs/promises';

export interface BenchResult {
  /** Defaults to the case's file name; a case that yields several lines names each. */
  name?: string;
  /** Milliseconds that the product took. */
  ours: number;
  /** Milliseconds that the barest code took for the same work. */
  floor: number;
  /** Defaults to the peak of the case's own process; give it when the work ran elsewhere, as in a page. */
  peakMegabytes?: number;
}

/** The default export of a file in `cases/`. Each case runs in a process of its own. */
export type BenchCase = () => Promise<BenchResult | BenchResult[]>;

/** Milliseconds that `work` takes. */
export async function time(work: () => unknown): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

/** The fastest of several runs, for work that is short enough for noise to matter. */
export async function bestOf(runs: number, work: () => unknown): Promise<number> {
  let best = Infinity;
  for (let run = 0; run < runs; run++) {
    best = Math.min(best, await time(work));
  }
  return best;
}

/** The highest resident memory of another process so far, as Linux tells it. */
export async function peakMegabytesOf(processId?: number): Promise<number> {
  const status = await readFile(`/proc/${processId}/status`, 'utf8');
  return Number(/VmHWM:\s*(\d+)/.exec(status)?.[1]) / 1024;
}

/** The highest resident memory of this process so far, worker threads included. */
export function peakMegabytes(): number {
  return process.resourceUsage().maxRSS / 1024;
}
