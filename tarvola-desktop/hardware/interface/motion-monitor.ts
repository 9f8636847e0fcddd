import type { LiveMotionSample } from '#common/records/devices/device-data';
import type { MonitorSample } from '#desktop/hardwareInterop/contract/records';
import type { CallHandle, DriverCall } from '../driver-call';

const SAMPLES_PER_REPORT = 16;
const OUT_OF_RANGE = new Set([32767, -32768]);

/** Passes on one sample in sixteen until it is cancelled, and answers all that it has passed on. */
export function monitorMotion(
  createCall: (onSample: (sample: MonitorSample) => void) => DriverCall,
  handler: (sample: LiveMotionSample) => void,
): CallHandle<LiveMotionSample[]> {
  const kept: LiveMotionSample[] = [];
  const { promise: result, resolve } = Promise.withResolvers<LiveMotionSample[]>();
  // On macOS the device is free again only when the driver's call has ended.
  const endsWithDriver = process.platform === 'darwin';
  let isCancelled = false;
  let count = 0;

  const monitor = createCall(({ x, y, z }) => {
    if (isCancelled || ++count % SAMPLES_PER_REPORT !== 0) return;
    if ([x, y, z].some((axis) => OUT_OF_RANGE.has(axis))) return;
    const sample: LiveMotionSample = { xyz: [x / 1000, y / 1000, z / 1000], time: Date.now() };
    kept.push(sample);
    handler(sample);
  });
  void monitor.call().then(() => endsWithDriver && resolve(kept));

  return {
    result,
    async cancel() {
      isCancelled = true;
      monitor.cancel();
      if (!endsWithDriver) resolve(kept);
      await result;
    },
  };
}
