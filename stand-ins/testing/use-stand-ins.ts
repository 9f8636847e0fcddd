import { afterAll, beforeEach } from 'vitest';
import type { ProjectName } from '../demo/project/project-sizes';
import { StandIns } from '../stand-ins';

/** Stand-ins for a test file, awaited at its top. Every test finds them listening and with a fresh project. */
export async function useStandIns(project: ProjectName = 'small'): Promise<StandIns> {
  const standIns = await StandIns.start({ project: 'empty' });
  const lifetimes = { ...standIns.store.state.tokens.lifetimeSeconds };
  beforeEach(async () => {
    standIns.control.reset(project);
    standIns.control.setTokenLifetimes(lifetimes);
    await standIns.resume();
  });
  afterAll(() => standIns.stop());
  return standIns;
}
