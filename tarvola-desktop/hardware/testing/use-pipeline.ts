import { afterEach, beforeAll, beforeEach, expect, vi } from 'vitest';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { OfflineCommandDto } from '#common/records/schedules/command';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { TestHome } from '#desktop/support/testing/test-home';
import { useSynchronisation } from '#desktop/sync/testing/use-synchronisation';
import { parameterOf } from '#stand-ins/demo/catalogue/parameters';
import { type DeviceName, roster } from '#stand-ins/devices/roster';
import { useSimulatedDevices } from '#stand-ins/testing/use-simulated-devices';
import { useStandIns } from '#stand-ins/testing/use-stand-ins';
import { ServiceHardware } from '../service.hardware';

export const userValue = (subsystem: number, identifier: number, data?: string) => ({
  parameterId: parameterOf(subsystem, identifier).id,
  data,
  isUserData: true,
});

/**
 * Each call builds a new object, so a test can change its schedule without affecting another.
 */
export const hourlyFixes = (): ScheduleDto => ({
  scheduleType: 'GPS',
  rules: [
    {
      startTime: '2020-01-01',
      endTime: '2090-12-31',
      periodLength: 1440,
      sequences: [{ offset: 7, duration: 1380, fixRate: 3600 }],
    },
  ],
});

/** The started driver layer with simulated devices below it and the stand-in cloud beside it. Await it at the top. */
export async function usePipeline() {
  const cloud = await useStandIns('small');
  const devices = await useSimulatedDevices();
  const smallChunks = { downloadChunkInBlocks: 1, binDownloadChunkInBlocks: 2 };
  beforeAll(() => ServiceHardware.set(smallChunks, devices.getBleWindow));
  // Spies set by one test are undone here, so they cannot reach into the next.
  afterEach(() => vi.restoreAllMocks());

  return {
    cloud,
    devices,

    /** Lets every test of the suite begin signed in and synchronised. */
    useSynchronised(home: TestHome) {
      const synchronisation = useSynchronisation(home, cloud);
      beforeEach(async () => {
        await synchronisation.run();
        // Synchronising sends requests of its own. They are cleared afterwards, so that a test
        // finds only the requests made since it began.
        cloud.control.clearRequests();
      });
      return synchronisation;
    },

    /** Plugs the device in and reads it. */
    async connect(name: DeviceName): Promise<DeviceConnection> {
      devices.control.plug(name);
      const listed = async () => (await ServiceHardware.connectedUsb()).filter(({ id }) => id === roster[name].id);
      // The driver may list the device only some time after it was plugged in, so the list is
      // polled until the device appears exactly once. It is then fetched again, because the poll
      // only asserts.
      await expect.poll(listed).toHaveLength(1);
      return ServiceHardware.read.device((await listed())[0]);
    },

    /** The commands that the cloud has received. */
    commands: (): OfflineCommandDto[] => cloud.control.requests('commands/offline').map(({ body }) => JSON.parse(body)),
  };
}
