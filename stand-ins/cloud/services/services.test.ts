/*
 * Checks the cloud's routes through a signed-in client, as table-driven tests. The first table
 * sends a change and then reads a path where it has to show, often one served by another part of
 * the cloud. The second only reads, and compares the answers with the demo project. A new route is
 * covered by adding a row.
 */
import { expect, test } from 'vitest';
import { fixesEvery } from '../../demo/schedules';
import { CloudClient } from '../../testing/cloud-client';
import { useStandIns } from '../../testing/use-stand-ins';

const cloud = await useStandIns();

/**
 * Matches a list in which at least one entry has these fields. Other entries, further fields and
 * the order do not matter, so the demo data can grow without breaking a row.
 */
const holding = (entry: object) => expect.arrayContaining([expect.objectContaining(entry)]);
/**
 * The same object is sent in the command and expected on the collar, so the two cannot drift
 * apart.
 */
const fence = { insidePoint: { latitude: 1, longitude: 1 }, fencePoints: [] };
const offlineWrite = {
  deviceClassWithOwnIdPool: 'COLLAR',
  idDevice: 41004,
  commandState: 'ACKNOWLEDGED',
  virtualFenceConstructionRules: [fence],
};

// A row holds the method and path, the body, the path to read, and the expected part of the
// answer. Plain arrays must match in length: after deleting animals 101 and 102, the group has to
// hold 103 and nothing else. The Esri row has an encoded address with its own query, which must
// come back whole rather than be split at the ampersand.
test.each([
  [
    'DELETE /web/rest/movebank/account/forwarding-devices',
    [41001],
    '/web/rest/movebank/account',
    { deviceList: [{ idDevice: 41003 }] },
  ],
  ['POST /web/esri?url=https%3A%2F%2Fa.example%2F%3Fb%26c', undefined, '/web/esri', { url: 'https://a.example/?b&c' }],
  ['POST /user/api-keys', { label: 'New' }, '/user/api-keys', holding({ label: 'New' })],
  [
    'POST /user/filter-storage?filterPage=ANIMALS',
    { name: 'New', filter: {} },
    '/user/filter-storage?filterPage=ANIMALS',
    holding({ name: 'New' }),
  ],
  [
    'POST /web/schedule-templates',
    { templateName: 'New', schedule: fixesEvery(5) },
    '/web/schedule-templates',
    holding({ templateName: 'New' }),
  ],
  [
    'POST /web/rest/notifications/rules',
    { collarId: 51002, notificationAddressId: 302 },
    '/web/devices/traps/51002',
    { notifications: holding({ notificationAddressType: 'SMS' }) },
  ],
  [
    'POST /user/collars/send-permission-request',
    [{ id: 41006 }],
    '/user/collars/shares/requests',
    [{ deviceId: 41006, requestedRole: 'DATA_MANAGER' }],
  ],
  [
    'POST /web/commands/offline',
    offlineWrite,
    '/web/devices/collars/41004',
    { virtualFenceConstructionRules: [fence] },
  ],
  [
    'PATCH /device-storage/devices/collars/41001',
    { color: '#123' },
    '/web/devices/collars/dashboard',
    holding({ id: 41001, color: '#123' }),
  ],
  [
    'POST /web/devices/collars',
    { id: 41090, comId: '300434063410900' },
    '/web/devices/collars/41090',
    { role: 'OWNER' },
  ],
  [
    'PUT /user/drop-offs/61002',
    { id: 61002, collarId: 41004 },
    '/web/devices/collars/41004',
    { externalDropOffId: 61002 },
  ],
  ['POST /user/animals/multiple/deletion', [101, 102], '/user/animals/groups/201', { membersIds: [103] }],
  ['PUT /selection/groups/collar-group', 211, '/selection/', { selectedCollarGroupId: 211 }],
])('what %s changes is read back', async (request, body, path, expected) => {
  const demo = await CloudClient.signIn(cloud.url);
  await demo.call(request, body);
  // Wrapping both sides in an object lets one assertion serve objects, plain arrays and the
  // matchers from holding.
  expect({ answer: await demo.call(`GET ${path}`) }).toMatchObject({ answer: expected });
});

// The expected values depend on the demo data and fixed lists. The text 104, for instance, occurs
// in just two of the process ids, 2025-10417 and 2025-10452, so exactly these are expected.
test.each([
  ['/web/animals/dashboard', holding({ name: 'Freya', lastPosMainV: expect.any(Number) })],
  ['/web/animals/101/event-details', { separationCount: 5, lastVaginalImplant: { expelled: true } }],
  ['/web/devices/collars/get-remote-schedules?deviceIds=41001,41002,41003', { GPS: [41001, 41002], CAMERA: [41001] }],
  ['/web/devices/collars/get-remote-parameters?deviceIds=41002,41003', holding({ availableForDevices: [41002] })],
  ['/device-storage/device-types', holding({ name: 'Orbeth Hazel', cameraFormats: holding({ formatId: 86 }) })],
  [
    '/pyx-api/admin/orders/byProcessIdContains?fakturaIdSubstring=104',
    [{ fakturaId: '2025-10417' }, { fakturaId: '2025-10452' }],
  ],
  ['/user/esri/session', { authenticated: false }],
])('%s tells of the project', async (path, expected) => {
  const demo = await CloudClient.signIn(cloud.url);
  expect({ answer: await demo.call(`GET ${path}`) }).toMatchObject({ answer: expected });
});
