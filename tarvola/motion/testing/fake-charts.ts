/*
 * Lets chart code run in a test without drawing. The provider hands out a fake chart that stores
 * options and listeners, which the test reads through `options` and triggers through `emit`.
 */
import type { Provider } from '@angular/core';
import { onTestFinished, vi } from 'vitest';
import type { ChartOptions } from '../charts/chart/chart.component';
import { ChartLoaderService } from '../charts/chart/chart-loader.service';

/** Takes the place of the charting library, which needs a canvas, and keeps what it was last asked to draw. */
export function fakeCharts() {
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      unobserve() {}
      disconnect() {}
    },
  );
  // Ties the clean-up to the running test, so call this from within one.
  onTestFinished(() => void vi.unstubAllGlobals());

  let drawn: ChartOptions | undefined;
  // One listener for each event name; a later one replaces it.
  const listeners = new Map<string, (event: unknown) => void>();
  const chart = {
    setOption: (options: ChartOptions) => (drawn = options),
    on: (name: string, listener: (event: unknown) => void) => listeners.set(name, listener),
    resize: () => undefined,
    dispose: () => undefined,
  };
  const provider: Provider = { provide: ChartLoaderService, useValue: { create: async () => chart } };
  return { provider, options: () => drawn, emit: (name: string, event: unknown) => listeners.get(name)?.(event) };
}
