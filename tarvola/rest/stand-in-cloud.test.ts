import { type HttpInterceptorFn, provideHttpClient, withInterceptors } from '@angular/common/http';
import type { ProviderToken } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom as answer } from 'rxjs';
import { beforeEach, expect, test } from 'vitest';
import type { TokenDto } from '#common/records/account/auth';
import { COLLEAGUE_EMAIL, DEMO_EMAIL, DEMO_PASSWORD } from '#stand-ins/demo/accounts';
import { useStandIns } from '#stand-ins/testing/use-stand-ins';
import { BACKEND_HOST } from '#web/core/environment/hosts';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import * as dsAdminApi from './device-storage-admin/ds-admin-api';
import * as dsApi from './device-storage/ds-api';
import { apiOperationSnackbarInterceptor } from './interceptors/api-operation-snackbar.interceptor';
import { backendHostInterceptor } from './interceptors/backend-host.interceptor';
import { userRoleStringsInterceptor } from './interceptors/user-role-strings.interceptor';
import * as uploadCollectorApi from './upload-collector/upload-collector-api';
import * as userApi from './user/user-api';
import * as webApi from './web/web-api';

const cloud = await useStandIns();
/**
 * Looks the client up at each use, so it comes from the running test's injector.
 */
const client = <Client>(token: ProviderToken<Client>) => TestBed.inject(token);
let notices: string[];

beforeEach(async () => {
  // Plain fetch keeps the login out of the interceptors, which need the token it returns.
  const login = await fetch(`${cloud.url}/api/auth/login`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ username: DEMO_EMAIL, password: DEMO_PASSWORD }),
  });
  const tokens: TokenDto = await login.json();
  // Requests are immutable in Angular, so the header goes onto a clone.
  const signedIn: HttpInterceptorFn = (request, next) =>
    next(request.clone({ setHeaders: { Authorization: `Bearer ${tokens.access_token}` } }));
  notices = [];
  // Successes and errors land in the same list, so an unexpected error notice also fails the
  // comparisons below.
  const show = (text: string) => notices.push(text);
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(
        withInterceptors([
          apiOperationSnackbarInterceptor,
          signedIn,
          backendHostInterceptor,
          userRoleStringsInterceptor,
        ]),
      ),
      { provide: BACKEND_HOST, useValue: cloud.url },
      { provide: SnackbarService, useValue: { success: show, error: show } },
    ],
  });
});

test('a collar is registered, deployed, grouped, shared and passed on', async () => {
  const id = 41090;
  const collars = client(userApi.Collars);
  // Read from the cloud's store, because adding a collar takes the comId that belongs to its id.
  const comId = cloud.store.item('collar', id)?.record.comId;
  await answer(client(webApi.Collars).add({ id, comId }));
  const deployments = [{ collarId: id, startDate: '2025-01-01T00:00:00.000Z' }];
  const animal = await answer(client(userApi.Animals).addObject({ name: 'Bella', deployments }));
  const group = await answer(collars.addGroup({ name: 'North', membersIds: [id] }));
  expect(group.membersIds).toEqual([id]);
  await answer(collars.addObjectShares(id, [{ email: COLLEAGUE_EMAIL, role: 'READER' }]));
  await answer(collars.passOwnership(id, COLLEAGUE_EMAIL, 'DEVICE_MANAGER'));
  const { shares } = await answer(client(webApi.Collars).getById(id));
  // The colleague was given READER first; passing the ownership on has to turn that into OWNER.
  expect(shares).toContainEqual({ email: COLLEAGUE_EMAIL, role: 'OWNER' });

  const deploymentId = animal.deployments?.[0].id ?? 0;
  const remove = (confirm: boolean) => answer(client(userApi.Deployments).deleteDeployment(deploymentId, confirm));
  // Without confirmation the cloud refuses with 400, and the deployment must survive for the
  // confirmed call after it.
  await expect(remove(false)).rejects.toMatchObject({ status: 400 });
  await remove(true);
  // The group, the change of owner and the refused deletion leave no notice, so four remain, in
  // the order of the calls.
  expect(notices).toEqual([
    'Added collar successfully.',
    'Animal added successfully.',
    'Shared collar successfully.',
    'Deleted deployment successfully.',
  ]);
});

test('uploaded positions are counted, sorted and paged, by device and by animal', async () => {
  // Noon on the 1st, 2nd and 3rd of March 2025, in ascending order.
  const times = [1, 2, 3].map((day) => `2025-03-0${day}T12:00:00.000Z`);
  const gpsPositions = times.map((acquisitionTime) => ({
    idDevice: 41004,
    acquisitionTime,
    latitude: 4,
    longitude: 1,
  }));
  await answer(client(uploadCollectorApi.WildlifeEventUpload).customerWildlifeEventUpload({ gpsPositions }));
  // The deployment starts on the 2nd, so the animal owns the last two positions while the device
  // has all three.
  const deployments = [{ collarId: 41004, startDate: '2025-03-02T00:00:00.000Z' }];
  const animal = await answer(client(userApi.Animals).addObject({ name: 'Bella', deployments }));

  const positions = client(webApi.GPSPositions);
  const order = { orderBy: 'acquisitionTime', orderDirection: 'asc' } as const;
  const [byDevice, byAnimal] = [{ deviceIds: [41004] }, { animalIds: [animal.id] }];
  const pages = await Promise.all([
    answer(positions.getData({ ...byDevice, ...order, page: 0, count: 0 })),
    answer(positions.getData({ ...byDevice, ...order, page: 1, count: 2 })),
    answer(positions.getDataByAnimals({ ...byAnimal, ...order, page: 0, count: 1 })),
  ]);
  // A count of 0 returns all three rows. Page 1 with two rows a page holds only the third, which
  // shows that pages start at 0. The animal's first row is the one of the 2nd, since the first
  // position lies before its deployment.
  expect(pages.map((rows) => rows.map((row) => row.acquisitionTime))).toEqual([times, [times[2]], [times[1]]]);
  expect(await answer(positions.getCount(byDevice))).toBe(3);
  expect(await answer(positions.getCountByAnimals(byAnimal))).toBe(2);
});

test('commands are counted, sorted and paged', async () => {
  const commands = client(webApi.Commands);
  const ids = [41001, 41002];
  const count = await answer(commands.getCommandsCount('COLLAR', ids));
  const page = (index: number, size: number, direction: string) =>
    answer(commands.getCommands(index, size, 'insertTs', direction, 'COLLAR', ids));
  // The total serves as page size, so one page holds every command.
  const all = await page(0, count, 'asc');
  expect(all).toHaveLength(count);
  // With fewer than two commands the comparison below would have no second-to-last entry.
  expect(count).toBeGreaterThan(1);
  // Page 1 of size 1 in descending order is the second-newest command, which is the second from
  // the end of the ascending list.
  expect(await page(1, 1, 'desc')).toMatchObject([{ idCommand: all.at(-2)?.idCommand }]);
});

test('what is empty is whole again when the cloud leaves it out, and a new record when it answers the numbers alone', async () => {
  // The cloud now omits empty members from its answers, yet the clients still have to return empty
  // lists, also when the caller asks for the full response.
  cloud.control.writeEmptyMembersAs('absent');
  const positions = client(webApi.GPSPositions);
  expect(await answer(positions.getMapPositions({ deviceIds: [41004] }))).toMatchObject([{ id: 41004, positions: [] }]);
  expect(await answer(client(userApi.Traps).getMyRequestedShares())).toEqual([]);
  expect(await answer(client(userApi.Traps).getMyRequestedShares('response'))).toMatchObject({ status: 200, body: [] });
  expect(await answer(client(userApi.Animals).getObject(101))).toMatchObject({ id: 101, requestedShares: [] });

  const numbers = { id: 901, deployments: [{ id: 902 }] };
  // Replaces the answer to the creation with the bare ids. The client has to fill in the rest from
  // what was sent: the name, the deployment's data, and the new animal's id 901 as the
  // deployment's animalId.
  cloud.control.addFault({ path: 'user/animals$', method: 'POST', status: 200, body: JSON.stringify(numbers) });
  const deployments = [{ collarId: 41004, startDate: '2025-01-01T00:00:00.000Z' }];
  expect(await answer(client(userApi.Animals).addObject({ name: 'Bella', deployments }))).toEqual({
    id: 901,
    name: 'Bella',
    deployments: [{ ...deployments[0], id: 902, animalId: 901 }],
  });
});

test('the catalogue loads', async () => {
  const lists = await Promise.all([
    answer(client(dsApi.DeviceTypesCustomer).getDeviceTypes()),
    answer(client(dsApi.DeviceClasses).getDeviceClasses()),
    answer(client(dsApi.Subsystems).getSubsystems()),
    answer(client(dsApi.ParametersCustomer).getParameters()),
    answer(client(dsApi.ParametersCategories).getParameterCategories()),
    answer(client(dsApi.AnimalSpeciesCustomers).get()),
  ]);
  // Checks only that no list is empty, so the catalogue's contents may change freely.
  expect(lists.map((list) => list.length)).not.toContain(0);
});

test('a schedule with a default skip count is refused without a notice until that is confirmed', async () => {
  const lines = [
    '<schedule><rule startTime="2026-01-01" endTime="2026-12-31" periodLength="1440" skipCount="default">',
    '<sequence offset="0" duration="600" fixRate="3600"/></rule></schedule>',
  ];
  // The same lines are sent both times and only the confirmation differs: first a 400, then a
  // schedule in which the default has become a skip count of 0.
  const convert = (confirm: boolean) => answer(client(dsApi.Schedules).fromXmlString('GPS', lines, confirm));
  await expect(convert(false)).rejects.toMatchObject({ status: 400 });
  expect(await convert(true)).toMatchObject({ schedule: { rules: [{ skipCount: 0 }] } });
  // Neither the refusal nor the success may produce a notice.
  expect(notices).toEqual([]);
});

test('the administration client recolours a collar, and saving it gives one notice', async () => {
  await answer(client(dsAdminApi.Collars).patch(41001, { color: '#123456' }));
  // Reads through the other client, which names the colour colorRgbCode where the patch calls it
  // color.
  const collar = await answer(client(webApi.Collars).getById(41001));
  expect(collar.colorRgbCode).toBe('#123456');
  await answer(client(webApi.Collars).update(41001, collar));
  // The patch and the reading stay silent; the one notice comes from the update.
  expect(notices).toEqual(['Updated collar successfully.']);
});
