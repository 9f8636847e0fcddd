import { afterEach, beforeAll, beforeEach, expect, vi } from 'vitest';
import type { DeviceConnection } from '#common/records/devices/connection';
import { Check } from '#desktop/database/checks/check';
import { useDatabase } from '#desktop/database/testing/use-database';
import { Platform } from '#desktop/platform/platform';
import { baseConfig } from '#desktop/support/config/base-config';
import { useSynchronisation } from '#desktop/sync/testing/use-synchronisation';
import { type DeviceName, roster } from '#stand-ins/devices/roster';
import { useSimulatedDevices } from '#stand-ins/testing/use-simulated-devices';
import { useStandIns } from '#stand-ins/testing/use-stand-ins';
import { ConnectionService } from '../connection.service';

/** Lets every test begin signed in and synchronised, with the links started and nothing plugged in. */
export async function useConnections() {
  const cloud = await useStandIns('small');
  const devices = await useSimulatedDevices();
  const home = useDatabase();
  const { run, signIn, windows } = useSynchronisation(home, cloud);
  const config = { ...baseConfig().connection, downloadChunkInBlocks: 1, binDownloadChunkInBlocks: 2 };
  config.bluetooth.pollingInterval = 50;
  /** The blocks on the computer's sleep that have not been lifted. */
  const awake = new Set<object>();

  beforeAll(() => ConnectionService.set(config, devices.getBleWindow));
  beforeEach(async () => {
    vi.spyOn(Platform.powerSave, 'block').mockImplementation(() => {
      // The function itself is the entry in `awake`, so two blocks held at once count as two, and
      // lifting one leaves the other in place.
      const lift = () => awake.delete(lift);
      awake.add(lift);
      return lift;
    });
    await run();
    await ConnectionService.start();
    // Comes last, so that a test finds only the requests made after the synchronisation and the
    // start.
    cloud.control.clearRequests();
  });
  afterEach(async () => {
    await ConnectionService.unset();
    await ConnectionService.stopNativeBleScan();
    vi.restoreAllMocks();
  });

  // A device that is still loading counts as absent, so callers do not get its placeholder record.
  const find = (name: DeviceName) =>
    ConnectionService.getDevices().find(({ deviceId, isLoading }) => deviceId === roster[name].id && !isLoading);

  async function listed(name: DeviceName): Promise<DeviceConnection> {
    await expect.poll(() => find(name)).toBeDefined();
    return Check.found(find(name));
  }

  /** The arguments of each notification with this name. */
  const sent = (event: string) =>
    home.provider.notifications.filter(({ channel }) => channel.endsWith(`.${event}`)).map(({ args }) => args);

  return {
    cloud,
    control: devices.control,
    home,
    run,
    signIn,
    windows,
    config,
    awake,
    find,
    listed,
    sent,

    plug(name: DeviceName): Promise<DeviceConnection> {
      devices.control.plug(name);
      return listed(name);
    },

    // Counts all the notifications recorded so far, so `times` is a total and not the number still
    // to come.
    whenSent: (event: string, times = 1) =>
      expect.poll(() => sent(event).length, { interval: 5 }).toBeGreaterThanOrEqual(times),
  };
}
