import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeEach } from 'vitest';
import type { DeviceContext } from '#desktop/hardwareInterop/contract/records';
import type { ProjectName } from '../demo/project/project-sizes';
import { InProcessBleWindow } from '../devices/bluetooth/in-process-window';
import { Desk } from '../devices/desk';
import { createDeviceControl } from '../devices/device-control';
import { installFakeHardware } from '../devices/hardware/install';
import type { DeviceName } from '../devices/roster';
import { buildDriverModule } from '../driver/build';

/**
 * Simulated devices and the stand-in driver module for a test file, awaited at its top and before the drivers start.
 * Every test finds fresh devices, none of them plugged in, and no Bluetooth adapter.
 */
export async function useSimulatedDevices(project: ProjectName = 'small') {
  const folder = await mkdtemp(join(tmpdir(), 'tarvola-driver-'));
  await buildDriverModule(folder);
  process.env['TARVOLA_DRIVER_MODULE'] = folder;
  const desk = new Desk({ project });
  let window: InProcessBleWindow | undefined;

  beforeEach(() => desk.clear());
  afterAll(async () => {
    window?.close();
    desk.clear();
    await rm(folder, { recursive: true, force: true });
  });

  return {
    ...installFakeHardware(desk),
    desk,
    control: createDeviceControl(desk),
    getBleWindow: () => (window && !window.isDestroyed ? window : (window = new InProcessBleWindow(desk))),
    contextOf: (name: DeviceName, commType: DeviceContext['commType'] = 'USB'): DeviceContext => ({
      ...desk.device(name).context,
      commType,
    }),
  };
}
