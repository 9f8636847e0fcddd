import { beforeEach, vi } from 'vitest';
import { createTestHome, type TestHome } from './test-home';

/** Gives every test of the file a fresh home and a silent console. Read its fields only inside tests and hooks. */
export function useTestHome(): TestHome {
  const home = {} as TestHome;
  beforeEach(() => {
    const output = vi.spyOn(console, 'log').mockReturnValue();
    Object.assign(home, createTestHome());
    return () => {
      output.mockRestore();
      home.remove();
    };
  });
  return home;
}
