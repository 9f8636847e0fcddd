/**
 * Lets at most `workerCount` workers take jobs from the end of the list. The first failure is raised at once, and no
 * further job is taken after it.
 */
export async function workOff<Job>(
  jobs: readonly Job[],
  workerCount: number,
  handle: (job: Job) => Promise<void>,
): Promise<void> {
  const waiting = [...jobs];
  const work = async () => {
    try {
      for (let job = waiting.pop(); job !== undefined; job = waiting.pop()) await handle(job);
    } finally {
      waiting.length = 0;
    }
  };
  await Promise.all(Array.from({ length: Math.min(workerCount, jobs.length) }, work));
}
