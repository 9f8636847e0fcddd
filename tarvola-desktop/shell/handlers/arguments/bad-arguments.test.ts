import { join } from 'node:path';
import * as fc from 'fast-check';
import { afterAll, expect, test, vi } from 'vitest';
import { ItemHelpGeneric } from '#common/channel/item-help-generic';
import { expectResultOrClearError, generated } from '#common/testing/generated-cases';
import { LibService } from '#desktop/database/lib.service';
import { databaseDamage } from '#desktop/database/testing/soundness';
import { openTestDatabase } from '#desktop/database/testing/test-database';
import { useConnections } from '#desktop/hardware/connections/testing/use-connections';
import { hourlyFixes, userValue } from '#desktop/hardware/testing/use-pipeline';
import { DeadReckoningEndpoint } from '#desktop/motion/library/dead-reckoning.endpoint';
import { MotionFileUtil } from '#desktop/motion/store/files/motion-file.util';
import { calibrate } from '#desktop/motion/store/testing/use-motion-store';
import { Platform } from '#desktop/platform/platform';
import { FileUtil } from '#desktop/support/file.util';
import { Lib } from '#desktop/support/lib';
import { COLLEAGUE_EMAIL, DEMO_EMAIL, DEMO_PASSWORD } from '#stand-ins/demo/accounts';
import { writeMotionFile } from '#stand-ins/motion/motion-image';
import { AppService } from '../../app/app.service';
import { AuthService } from '../../auth/auth.service';
import { DataService } from '../../data/data.service';
import { WindowService } from '../../windows/window.service';
import { call, useHandlers } from '../testing/use-handlers';
import { argumentShapes } from './check-arguments';
import { argumentsFor, collectFields, type Samples } from './testing/generated-requests';

const { home, cloud, plug, run, signIn, windows } = await useConnections();
useHandlers();
afterAll(DeadReckoningEndpoint.terminateWorkers);

/** The requests wear the project down, so it is put back now and then. */
const CASES_PER_PROJECT = 400;

/** Nothing that is generated may open a program, or end this process or the login. */
function shieldTheHost(): void {
  vi.spyOn(Platform.app, 'openExternal').mockResolvedValue();
  vi.spyOn(Platform.app, 'openPath').mockResolvedValue('');
  vi.spyOn(Platform.commands, 'run').mockResolvedValue({ exitCode: 0, stdout: '', stderr: '' });
  vi.spyOn(Platform.dialogs, 'save').mockResolvedValue(join(home.folder, 'saved'));
  vi.spyOn(Platform.dialogs, 'openFolder').mockResolvedValue(undefined);
  vi.spyOn(Platform.app, 'quit').mockReturnValue();
  vi.spyOn(AppService, 'unset').mockResolvedValue();
  vi.spyOn(WindowService, 'login').mockResolvedValue();
  vi.spyOn(WindowService, 'logout').mockResolvedValue();
}

async function storeMotion(): Promise<void> {
  for (const dataType of ['ACC', 'MAG'] as const) {
    await writeMotionFile(MotionFileUtil.path(`${dataType}_Collar41001.bin`), { dataType, runs: [{ sectors: 64 }] });
  }
  await call('motion', 'scanFiles');
  await calibrate((await call('motion', 'getSessions'))[0]);
}

async function samplesOfTheProject(): Promise<Samples[]> {
  const items = await Promise.all(ItemHelpGeneric.all().map((target) => call('item', 'getAll', target)));
  const devices = [await plug('terminal'), await plug('collar')];
  const records = {
    ItemUpdateDto: items.flat(),
    DeploymentDto: await call('deployment', 'getAll'),
    AnyEventDto: await call('event', 'getByCollar', 'Position', { deviceIds: [41001], lastX: 3 }),
    MotionSessionDto: await call('motion', 'getSessions'),
    MotionBinDto: await call('motion', 'getFiles'),
    DrCalibrationDto: [await call('deadReckoning', 'getCalibrationById', 1)],
    DeviceReference: devices.map(({ deviceId, deviceType }) => ({ deviceId, deviceType: { id: deviceType?.id } })),
    ScheduleDto: [hourlyFixes()],
    ParameterDataEntry: [userValue(2, 4, '3')],
    LoginDto: [{ username: DEMO_EMAIL, password: DEMO_PASSWORD }],
  };
  const samples: Samples = new Map(Object.entries(records));
  collectFields(samples, [records, await call('command', 'getScheduleTemplates')]);
  const collars = [41001, 41002, 41004];
  const named = {
    id: [...records.DeploymentDto, ...records.MotionSessionDto].map(({ id }) => id),
    email: [COLLEAGUE_EMAIL, DEMO_EMAIL],
    deviceClassWithOwnIdPool: ['COLLAR'],
    idDevice: collars,
    collarId: collars,
    deviceId: collars,
    calibrationId: [1],
    newOwnerEmail: [COLLEAGUE_EMAIL],
    orderBy: ['acquisitionTime', 'id'],
    color: ['ff0000', '#ff0000'],
    url: ['https://example.org/layer'],
  };
  // One set for each kind of item, so that a kind mostly meets its own numbers and records.
  const kinds = (['animal', 'collar', 'animalGroup'] as const).map((target) => {
    const own = items[ItemHelpGeneric.all().indexOf(target)];
    return { target: [target], ItemUpdateDto: own, id: own.map(({ id }) => id) };
  });
  return [{}, ...kinds].map((kind) => new Map([...samples, ...Object.entries({ ...named, ...kind })]));
}

/** Answers the request, and plays the user who ends what waits for them. */
async function request(channel: string, args: unknown[]): Promise<void> {
  // Whatever is generated, no other computer is asked.
  if (channel === 'app.connectToPostgres' && typeof Object(args[0]).host === 'string') {
    args[0] = Object.assign({}, args[0], { host: '127.0.0.1', port: 1 });
  }
  const endWaiting = () => {
    if (channel === 'connectionCall.motionMonitor')
      Platform.channel.dispatch('connectionCall.cancel', [args[0], true]).catch(() => undefined);
    if (channel === 'esriIdentity.authorize') windows.at(-1)?.close();
  };
  const user = setInterval(endWaiting, 20);
  await Platform.channel.dispatch(channel, args).finally(() => clearInterval(user));
}

test('any arguments on any channel give a result or a clear error, and damage nothing', generated, async () => {
  shieldTheHost();
  Object.assign(Lib.motionConfig, { sessionThreads: 1, dataThreads: 1, csvThreads: 1 });
  Object.assign(home.config.api, { authPath: cloud.url });
  Object.assign(AppService, { config: home.config, appConfig: home.config.app });
  DataService.set(home.config.app, home.config.db);
  home.provider.choices = { dir: join(home.folder, 'exports'), savePath: join(home.folder, 'export') };
  // A generated login must be judged by its own name and password.
  vi.spyOn(home.provider, 'getLoginDto').mockImplementation(() => AuthService.loginDto ?? home.provider.loginDto);
  await storeMotion();
  const samples = await samplesOfTheProject();

  const channels = Platform.channel.names();
  const requests = channels.map((channel) => {
    const arbitrary = fc.record({
      channel: fc.constant(channel),
      args: fc.oneof(...samples.map((set) => argumentsFor(channel, set))),
      isOffline: fc.boolean(),
    });
    return { arbitrary, weight: Object.keys(argumentShapes.channels[channel]).length > 0 ? 6 : 1 };
  });

  /** A queued change that could not be replayed would fail this run and every later one. */
  async function expectSoundStore(): Promise<void> {
    expect(databaseDamage()).toEqual([]);
    await expect(run()).resolves.toBeUndefined();
    expect(databaseDamage()).toEqual([]);
  }

  let count = 0;
  await expectResultOrClearError(
    fc.noBias(fc.oneof(...requests)),
    async ({ channel, args, isOffline }) => {
      if (++count % CASES_PER_PROJECT === 0) {
        await expectSoundStore();
        await expect(renewProject()).resolves.toBeUndefined();
      }
      Lib.offline = isOffline;
      FileUtil._delete(join(home.folder, 'export'));
      await request(channel, args).finally(() => {
        // A failure inside a cloud call passes for a lost connection, and would go unnoticed.
        if (!isOffline) expect(Lib.offline, `offline after ${channel}`).toBe(false);
      });
    },
    350,
  );
  await expectSoundStore();

  async function renewProject(): Promise<void> {
    cloud.control.reset('small');
    await LibService.close();
    await openTestDatabase(home);
    AuthService.unset();
    await signIn(DEMO_EMAIL);
    await run();
    await storeMotion();
  }
});
