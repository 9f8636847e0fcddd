/*
 * Drives the cloud through its HTTP interface as two signed-in users, the demo user and a
 * colleague, and checks refusals, items and sharing, events, commands and the smaller services.
 * The expected ids and counts rely on the demo data, so each test needs it unchanged at its start.
 * Where a request cannot bring about a situation, such as time passing, the test reaches into the
 * store or its control.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import type { PositionDto } from '#common/records/events/position';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { CustomerCommandDto } from '#common/records/schedules/command';
import { COLLEAGUE_EMAIL, DEMO_EMAIL } from '../demo/accounts';
import { parameterValue } from '../demo/catalogue/parameters';
import { parameterEntries } from '../demo/devices';
import { dailyRule, hours, userSchedule } from '../demo/schedules';
import { CloudClient } from '../testing/cloud-client';
import { useStandIns } from '../testing/use-stand-ins';

const cloud = await useStandIns();
let demo: CloudClient;
let colleague: CloudClient;

beforeEach(async () => {
  demo = await CloudClient.signIn(cloud.url);
  colleague = await CloudClient.signIn(cloud.url, COLLEAGUE_EMAIL);
});

/**
 * The default user is evaluated at each call, so it is the client that beforeEach has just signed
 * in.
 */
const collar = (id: number, user = demo) => user.call<AnyItemDto>(`GET /web/devices/collars/${id}`);
/**
 * Sets the beacon power, parameter 2 of category 4, to 5. The demo collars have 10, so a test can
 * see whether the command has arrived. A value for '4:2' passed in replaces the 5.
 */
const command = (idDevice: number, values = {}) => ({
  deviceClassWithOwnIdPool: 'COLLAR',
  idDevice,
  parameterDataList: parameterEntries({ '4:2': 5, ...values }, true),
});
/**
 * Gives the file as a list of its lines. Only the skip count varies, because 'default' is the
 * value that needs a confirmation.
 */
const scheduleFile = (skipCount: string) => [
  `<schedule><rule startTime="2026-01-01" endTime="2026-12-31" periodLength="1440" skipCount="${skipCount}">`,
  '<sequence offset="0" duration="600" fixRate="3600"/></rule></schedule>',
];

// Each row is a request, its body and a pattern for the error message. A pattern that starts with
// a status pins that as well; the others pin only the wording. The first rows differ in who has
// the collar: 41001 is the user's own, 41006 is someone else's and 41090 is nobody's yet.
test.each([
  ['POST /web/devices/collars', { id: 41001 }, /^409.*You already registered this/],
  ['POST /web/devices/collars', { id: 41006 }, /^403.*You may request permission from/],
  ['POST /web/devices/collars', { id: 41090, comId: '1' }, /^403.*is not yet registered by any user/],
  ['POST /web/devices/collars', { id: 51001 }, /^404.*This is not a collar/],
  ['POST /web/devices/traps', { id: 41001 }, /^404.*This is not a trap transmitter/],
  [
    'POST /web/devices/collars/tarvola/activate-devices?confirmChanges=true',
    [41001],
    /Monthly service fee: starts today/,
  ],
  ['POST /web/devices/collars/tarvola/deactivate-devices', [41001], /Please confirm/],
  ['DELETE /user/deployments/501', undefined, /^400.*please confirm the deletion of animal Freya\./],
  ['POST /user/animals/102/deployments', { collarId: 41001, startDate: '2099-01-01' }, /^400.*overlaps/],
  ['POST /user/collars/41005/shares', [{ email: 'a@example.org', role: 'READER' }], /^403/],
  ['POST /web/commands/remote/validate', command(41003), /cannot receive remote commands/],
  ['POST /web/commands/remote/validate', command(41001, { '4:2': 99 }), /Beacon Power is out of range/],
  [
    'POST /web/commands/remote/validate',
    { ...command(41001), schedules: [userSchedule('GPS', dailyRule([hours(0, 24)]))] },
    /GPS schedule cannot be carried out: a fix rate is missing/,
  ],
  ['POST /web/commands/remote', command(41005), /^403/],
  [
    'POST /device-storage/schedules/from-xml-string?scheduleType=GPS',
    scheduleFile('default'),
    /Default skip count is not/,
  ],
  ['POST /notification-service/unsubscribe', { token: 'e30.x', scope: 'ALL' }, /^400/],
])('%s with %j is refused with %s', async (request, body, refusal) => {
  await expect(demo.call(request, body)).rejects.toThrow(refusal);
});

describe('items', () => {
  test('animals are seen through their collars, and devices by comma-joined or repeated ids', async () => {
    const animals = await demo.call<AnyItemDto[]>('GET /web/animals');
    // toMatchObject compares the length of arrays too, so 105 has to be the only such animal.
    expect(animals.filter((animal) => animal.accessOnlyFromCollar)).toMatchObject([{ id: 105, role: 'READER' }]);
    // Mixes both ways of writing ids. 41006 is asked for but not accessible, and is expected to be
    // left out without an error.
    const query = 'withParameterData=true&deviceIdsFilter=41001,41006&deviceIdsFilter=41003';
    const collars = await demo.call<AnyItemDto[]>(`GET /web/devices/collars?${query}`);
    expect(collars).toMatchObject([{ id: 41001, cameraId: 3019, internalDropOffId: 61001 }, { id: 41003 }]);
    // A lower bound is enough to show that withParameterData took effect, and it holds if the
    // catalogue grows.
    expect(collars[0].parameterDataList?.length).toBeGreaterThan(50);
  });

  test('a change moves updateTs; notes stay with their user, and a reader changes nothing else', async () => {
    const before = await collar(41001);
    await demo.call('PUT /user/collars/41001', { ...before, name: 'Renamed', label: 'mine' });
    const after = await collar(41001, colleague);
    // The colleague sees the new name but not the label, which is a note of the demo user alone.
    expect([after.name, after.label]).toEqual(['Renamed', undefined]);
    expect(Date.parse(after.updateTs ?? '')).toBeGreaterThan(Date.parse(before.updateTs ?? ''));
    // A reader's change is not refused as a whole: the label is stored, while the name in the
    // answer is still the old one.
    const read = await demo.call('PUT /web/devices/collars/41005', { id: 41005, name: 'Taken', label: 'note' });
    expect(read).toMatchObject({ name: 'Collar 41005', label: 'note' });
  });

  test('an animal comes with its deployment and goes with its last one', async () => {
    const deployments = [{ collarId: 41004, startDate: '2025-01-01T00:00:00.000Z' }];
    const animal = await demo.call<AnyItemDto>('POST /user/animals', { id: -5, name: 'Bella', deployments });
    // The test goes on with the ids in the answer, not with the -5 that was sent.
    const id = animal.deployments?.[0].id;
    // The collar has to show the same deployment under the same id, as both items are views of one
    // record.
    expect((await collar(41004)).deployments).toMatchObject([{ id, animalId: animal.id, animalName: 'Bella' }]);
    // Without the confirmation, deleting the last deployment of an animal is refused, as the row
    // for deployment 501 above shows.
    expect(await demo.call(`DELETE /user/deployments/${id}?confirmAnimalDeletion=true`)).toEqual({ id });
    await expect(demo.call(`GET /user/animals/${animal.id}`)).rejects.toThrow('404');
  });

  test('sharing a group shares its members and answers requests for them', async () => {
    const share = [{ email: COLLEAGUE_EMAIL, role: 'READER' }];
    await demo.call('POST /user/collars/groups/211/shares', share);
    // The empty requestedShares shows that the colleague's open request for this collar was
    // settled by the share of the group.
    expect(await collar(41002, colleague)).toMatchObject({ role: 'READER', requestedShares: [] });
    // The READER role of the group share must not lower the higher role that the colleague has on
    // this collar.
    expect((await collar(41001, colleague)).role).toBe('DATA_MANAGER');
    await demo.call('POST /user/collars/groups/211/shares/delete', share);
    await expect(collar(41002, colleague)).rejects.toThrow('403');
  });

  test('whoever leaves a group loses its members, and a group goes with its last member', async () => {
    await demo.call('POST /user/collars/groups/213/shares', [{ email: COLLEAGUE_EMAIL, role: 'READER' }]);
    // The colleague removes their own share here, which takes no rights over the group beyond
    // being in it.
    await colleague.call('POST /user/collars/groups/213/shares/delete', [{ email: COLLEAGUE_EMAIL }]);
    await expect(collar(41004, colleague)).rejects.toThrow('403');
    // An empty list of members removes the group itself, hence the 404 below rather than an empty
    // group.
    await demo.call('PUT /user/collars/groups/213', { id: 213, name: 'In stock', membersIds: [] });
    await expect(demo.call('GET /user/collars/groups/213')).rejects.toThrow('404');
  });

  test('ownership passes to an address that is sent as plain text', async () => {
    await demo.call('POST /user/collars/pass-ownership?id=41004&newSelfRole=DEVICE_MANAGER', COLLEAGUE_EMAIL);
    // toEqual pins the whole list: the former owner stays with the role named in newSelfRole, and
    // there is exactly one owner.
    expect((await collar(41004)).shares).toEqual([
      { email: DEMO_EMAIL, role: 'DEVICE_MANAGER' },
      { email: COLLEAGUE_EMAIL, role: 'OWNER' },
    ]);
  });
});

describe('events', () => {
  // Uploads one position at noon of each given day in March 2025. Days must have one digit because
  // of the fixed 0 in the date. The latitude tells the days apart, 44 for day 4, and day 3 has no
  // coordinates, which makes it the invalid position.
  const upload = (...days: number[]) =>
    demo.call('POST /uploadCollector/customer-wildlife-event-upload', {
      gpsPositions: days.map((day) => ({
        idDevice: 41004,
        acquisitionTime: `2025-03-0${day}T12:00:00.000Z`,
        ...(day !== 3 && { latitude: 40 + day, longitude: 10 }),
      })),
    });

  test('an upload counts each event once, under rising ids, until the allowance is spent', async () => {
    // Four events are allowed. Days 1 and 2 and then 2 and 4 make three different ones, so at most
    // one is left and the last upload, with two new days, has to fail.
    cloud.control.putItem({ kind: 'collar', record: { id: 41004, availableEventUploadCount: 4 } });
    // Read before the uploads, so that gtId below selects only what they add.
    const gtId = await demo.call<number>('GET /wildlife/current-max-id');
    await upload(1, 2);
    await upload(2, 4);
    expect(await collar(41004)).toMatchObject({ positionCount: 3, lastPositionLatitude: 44 });
    const fresh = await demo.call('POST /web/events/gps/get-data', {
      deviceIds: [41001, 41004],
      gtId,
      orderBy: 'idData',
    });
    // Newest first is the default order. The ids follow each other without a gap, so the repeated
    // day 2 took none.
    expect(fresh).toMatchObject([3, 2, 1].map((step) => ({ idData: gtId + step })));
    await expect(upload(5, 6)).rejects.toThrow('too many events');
  });

  // Each row is a query and the days it should return, newest first unless it says otherwise. Page
  // 1 with two per page skips 5 and 4 and gives 3 and 2, so pages count from 0. The last three
  // valid days of 1, 2, 4 and 5 are 2, 4 and 5. The time limit includes day 2 itself, and a limit
  // on latitude drops day 3, which has none. The deployment ends on the 4th, yet noon of that day
  // still belongs to it.
  test.each([
    [{ deviceIds: [41004], page: 1, count: 2 }, [3, 2]],
    [{ deviceIds: [41004], lastX: 3, showInvalidPositions: false, orderDirection: 'asc' }, [2, 4, 5]],
    [{ deviceIds: [41004], afterUTC: '2025-03-02T12:00:00Z', maxLatitude: 44, orderBy: 'latitude' }, [4, 2]],
    [{ deviceIds: [41004], deployedOnly: true }, [4, 3, 2]],
    [{ animalIds: [102], beforeUTC: '2025-04-01T00:00:00Z' }, [4, 3, 2]],
  ])('%j selects the days %j', async (request, days) => {
    await upload(1, 2, 3, 4, 5);
    // Made after the upload, so positions that are already stored have to count as deployed too.
    await demo.call('POST /user/animals/102/deployments', {
      collarId: 41004,
      startDate: '2025-03-02',
      endDate: '2025-03-04',
    });
    const path = 'animalIds' in request ? 'get-data-by-animals' : 'get-data';
    const positions = await demo.call<PositionDto[]>(`POST /web/events/gps/${path}`, request);
    expect(positions.map(({ acquisitionTime = '' }) => new Date(acquisitionTime).getUTCDate())).toEqual(days);
  });

  test('the map gets the asked columns of the newest positions of each animal', async () => {
    // lastX applies to each animal on its own: one position each, not one in all. toEqual would
    // fail on any column beyond the idDevice that was asked for.
    const request = { animalIds: [101, 106], lastX: 1, columnKeywordsList: ['idDevice'] };
    expect(await demo.call('POST /web/events/gps/map/get-data-by-animals', request)).toEqual([
      { id: 101, name: 'Freya', color: expect.any(String), positions: [{ idDevice: 41001 }] },
      { id: 106, name: 'Vaclav', color: expect.any(String), positions: [{ idDevice: 41006 }] },
    ]);
  });
});

test('a remote command reaches its collar when it is acknowledged, and a cancelled one never does', async () => {
  // Reads the value that the collar holds now, not the one that a waiting command would set.
  const beaconPower = async (id: number) => parameterValue((await collar(id)).parameterDataList, 4, 2);
  const sent = await demo.call<CustomerCommandDto>('POST /web/commands/remote', command(41002));
  const cancelled = await demo.call<CustomerCommandDto>('POST /web/commands/remote', command(41004));
  await demo.call('POST /web/commands/remote/cancel', cancelled.idCommand);
  // Sending alone changes nothing yet.
  expect(await beaconPower(41002)).toBe('10');

  // Moves the queue times back by ten minutes instead of waiting. Commands without such a time are
  // left alone. The next signed-in request then advances the rest, as signIn does before every
  // handler.
  for (const stored of cloud.store.state.commands) stored.queuedAt &&= stored.queuedAt - 600_000;
  const query = 'page=0&count=1&orderBy=insertTs&orderDirection=desc&deviceClassWithOwnIdPool=COLLAR';
  // With count=1 and the newest first, the sent command has to be the first on page 0.
  expect(await demo.call(`POST /web/commands?${query}`, [41002])).toMatchObject([
    { idCommand: sent.idCommand, commandState: 'ACKNOWLEDGED' },
  ]);
  // The cancelled command was moved back in time like the other, yet its collar keeps 10.
  expect([await beaconPower(41002), await beaconPower(41004)]).toEqual(['5', '10']);
});

test('a schedule file becomes rules', async () => {
  // The same file is refused above without this confirmation. With it, the default skip count
  // becomes 0, and the numbers come out as numbers rather than text.
  const path = '/device-storage/schedules/from-xml-string?scheduleType=GPS&confirmDefaultSkipCountIsNotSupported=true';
  expect(await demo.call(`POST ${path}`, scheduleFile('default'))).toMatchObject({
    schedule: {
      rules: [{ periodLength: 1440, skipCount: 0, sequences: [{ offset: 0, duration: 600, fixRate: 3600 }] }],
    },
  });
});

test('an unsubscribe link ends the rules of its recipient on one collar', async () => {
  // exp is in seconds, so the token holds for ten minutes.
  const token = cloud.control.unsubscribeToken({ rv: DEMO_EMAIL, exp: Date.now() / 1000 + 600, collar: 41001 });
  await demo.call('POST /notification-service/unsubscribe', { token, scope: 'COLLAR' });
  // Only the rule for the e-mail address in the token goes; the SMS rule on the same collar stays.
  expect((await collar(41001)).notifications).toMatchObject([{ notificationAddressType: 'SMS' }]);
  // The scope COLLAR leaves the other collars of the same recipient alone.
  expect((await collar(41002)).notifications).toHaveLength(1);
});

test('an issue report arrives with its files', async () => {
  // FormData is sent as multipart, the kind of body that the app does not read as text. The size
  // of 3 is the length of 'log', which shows that the content has arrived.
  const body = new FormData();
  for (const name of ['a.txt', 'b.txt']) body.append('files', new File(['log'], name));
  await demo.call('POST /user/report-issue?subject=Map&description=Blank&applicationDescription=Test', body);
  expect(cloud.control.letters()).toMatchObject([
    { content: { subject: 'Map', files: [{ name: 'a.txt', size: 3 }, { name: 'b.txt' }] } },
  ]);
});
