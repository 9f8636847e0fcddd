import { expect, test } from 'vitest';
import type { DeviceConnection } from '#common/records/devices/connection';
import { Check } from '#desktop/database/checks/check';
import { CollarEntity } from '#desktop/database/entities/devices/collar.entity';
import { WriteCommandUploadEntity } from '#desktop/database/entities/uploads/write-command-upload.entity';
import { EntityHelp } from '#desktop/database/help/entity.help';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { describeOnBoth } from '#desktop/database/testing/use-database';
import { Lib } from '#desktop/support/lib';
import { COLLEAGUE_EMAIL } from '#stand-ins/demo/accounts';
import { parameterValue } from '#stand-ins/demo/catalogue/parameters';
import { QueryHardware } from '../query.hardware';
import { ServiceHardware } from '../service.hardware';
import { hourlyFixes, usePipeline, userValue } from '../testing/use-pipeline';

const { cloud, devices, connect, commands, useSynchronised } = await usePipeline();
const { write, reset } = ServiceHardware;
/**
 * Each waiting command is one row of the upload table, so this count tells how many have yet to
 * reach the cloud.
 */
const queued = () => SelectQuery.count.all(WriteCommandUploadEntity);
const point = (latitude: number, longitude: number) => ({ latitude, longitude });
/**
 * The inside point has to lie within the three corners: at latitude 60.5 the triangle spans the
 * longitudes 10.25 to 10.75, and 10.5 is between them.
 */
const fence = [{ insidePoint: point(60.5, 10.5), fencePoints: [point(60, 10), point(61, 10.5), point(60, 11)] }];

/** The settings as the live record, the database and the device itself have them. */
async function settingsEverywhere(collar: DeviceConnection) {
  const stored = await QueryHardware.getConnectedDevice(CollarEntity, collar.deviceId);
  const reread = await ServiceHardware.read.connection(collar);
  // The three sources are reduced to the same small shape, so one expected object can be compared
  // with all of them. Without a user-defined GPS schedule the offset is undefined, and without
  // fence rules the fence is an empty list.
  return [collar.device, stored, reread.device].map((device) => ({
    frequency: parameterValue(device?.parameterDataList, 4, 1),
    offset: device?.schedules?.find(({ scheduleType, userDefined }) => scheduleType === 'GPS' && userDefined)
      ?.rules?.[0].sequences[0].offset,
    fence: device?.virtualFenceConstructionRules ?? [],
  }));
}

describeOnBoth('writing to a collar', (home) => {
  const { run, signIn } = useSynchronised(home);

  test('changes the device, the database and the live record; offline the commands wait; a reset undoes it', async () => {
    const collar = await connect('collar');
    Lib.offline = true;
    await write.parameter(collar, [userValue(4, 1, '150123000')]);
    await write.schedule(collar, hourlyFixes());
    await write.virtualFence(collar, fence);
    expect(await queued()).toBe(3);
    // Being offline holds back the commands to the cloud but not the write itself: the device,
    // read afresh, already has the new values.
    expect(await settingsEverywhere(collar)).toEqual(Array(3).fill({ frequency: '150123000', offset: 7, fence }));

    await run();
    // Read-outs are filtered out because the cloud receives them as commands too. The match also
    // fixes the number and the order: parameter, schedule, fence, just as they were written.
    expect(commands().filter(({ readoutCommand }) => !readoutCommand)).toMatchObject([
      { parameterDataList: [{ data: '150123000' }] },
      { schedules: [{ scheduleType: 'GPS', userDefined: true }] },
      { virtualFenceConstructionRules: fence },
    ]);

    await reset.parameter(collar);
    await reset.schedule(collar, 'GPS');
    await reset.virtualFence(collar);
    // Resetting a fence is sent as an ordinary write command with an empty rule list, not as a
    // missing one.
    expect(commands().at(-1)).toMatchObject({ readoutCommand: false, virtualFenceConstructionRules: [] });
    expect(await queued()).toBe(0);
    // After the reset the frequency has to be the one under the plain subsystem number 4, so the
    // expected value is taken from the device rather than written down here.
    const frequency = devices.control.inspect('collar').parameters['4:1'];
    expect(await settingsEverywhere(collar)).toEqual(Array(3).fill({ frequency, offset: undefined, fence: [] }));
  });

  test('a new camera id changes the camera of the record and of the stored collar', async () => {
    const collar = await connect('collar');
    await write.parameter(collar, [userValue(14, 2, '3555')]);
    // The parameter is written as text and arrives as the number 3555. The camera object must go
    // with the old id, or the record would pair the new id with another camera.
    expect(collar).toMatchObject({ cameraId: 3555, camera: undefined });
    expect((await SelectQuery.oneById(CollarEntity, 41001))?.cameraId).toBe(3555);
  });

  test('one refused value keeps all from the device', async () => {
    const collar = await connect('collar');
    // 130 is 2 | 0x80, the user's side of subsystem 2, so this is the slot that the first of the
    // two values would change. Only the second value is refused, which shows that checking ends
    // before writing begins.
    const before = devices.control.inspect('collar').parameters['130:4'];
    const values = [userValue(2, 4, '9'), userValue(4, 1, '110000000')];
    await expect(write.parameter(collar, values)).rejects.toMatch('Beacon Frequency has to be bigger than');
    expect(devices.control.inspect('collar').parameters['130:4']).toBe(before);
  });

  // A 400 is final: the write rejects and nothing is queued. After a 500 or a 429 the write
  // succeeds, the app goes offline and the command waits for a later run.
  test.each([
    { status: 400, fails: true, offline: false, waiting: 0 },
    { status: 500, fails: false, offline: true, waiting: 1 },
    { status: 429, fails: false, offline: true, waiting: 1 },
  ])('a $status answer to the command leaves $waiting waiting', async ({ status, ...expected }) => {
    const collar = await connect('collar');
    cloud.control.addFault({ path: 'commands/offline', status });
    // allSettled keeps the rejection of the 400 case from ending the test, so the state left
    // behind can be checked in all three cases.
    const [outcome] = await Promise.allSettled([write.parameter(collar, [userValue(2, 4, '3')])]);
    expect({ fails: outcome.status === 'rejected', offline: Lib.offline, waiting: await queued() }).toEqual(expected);
  });

  test('a value reaches the cloud after the older one that waits, also while a run is sending that', async () => {
    const collar = await connect('collar');
    const writePower = (power: string) => write.parameter(collar, [userValue(4, 2, power)]);
    const powers = () => commands().flatMap(({ parameterDataList = [] }) => parameterDataList.map(({ data }) => data));
    Lib.offline = true;
    await writePower('3');
    Lib.offline = false;
    // The app is online again, but '3' still waits. Sending '4' directly would let the older value
    // overtake it and win in the cloud, so '4' joins the queue and the count becomes 2.
    await writePower('4');
    expect(await queued()).toBe(2);

    cloud.control.addFault({ path: 'commands/offline', stall: true });
    // The run is not awaited yet, since the stalled answer holds it until the faults are cleared.
    // The poll makes sure that '3' is under way before '5' is written.
    const sending = run();
    await expect.poll(powers).toEqual(['3']);
    await writePower('5');
    cloud.control.clearFaults();
    await sending;
    expect([powers(), await queued()]).toEqual([['3', '4', '5'], 0]);
  });

  test('what a user has left waiting no longer reaches the cloud after a newer read-out by somebody else', async () => {
    const collar = await connect('collar');
    Lib.offline = true;
    await write.parameter(collar, [userValue(4, 2, '3')]);
    await signIn(COLLEAGUE_EMAIL);
    Lib.offline = false;
    // Signing in as somebody else does not drop the command by itself; it is gone after the
    // colleague has connected the collar.
    expect(await queued()).toBe(1);
    await connect('collar');
    expect(await queued()).toBe(0);
  });

  test('the newest firmware is flashed, unless the boot loader does not answer', async () => {
    const collar = await connect('bootloaderCollar');
    const { id } = Check.found(collar.newestFirmwareVersion);
    const image = Check.found(await SelectQuery.oneById(EntityHelp.firmwareBinary(), id));
    // The fault applies once, so the second flash below finds the boot loader without clearing
    // anything.
    devices.control.addFault({ device: 'bootloaderCollar', kind: 'noBootloader', times: 1 });
    await expect(write.firmwareCall(collar, image).result).rejects.toBe('bootloader is missing');

    let progress = 0;
    expect(await write.firmwareCall(collar, image, (percent) => (progress = percent)).result).toEqual({
      success: true,
    });
    expect(progress).toBe(100);
    // A fresh read from the device shows that it has left the boot loader and runs the flashed
    // version, which the success answer alone would not prove.
    expect(await ServiceHardware.read.connection(collar)).toMatchObject({
      isBootloader: false,
      firmwareVersion: { id },
    });
  });
});
