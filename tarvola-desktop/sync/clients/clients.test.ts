/*
 * Checks which request a client call puts on the wire, and how the clients turn refusals, sparse
 * answers and batches into results. Two recording servers, `cloud.api` and `cloud.auth`, note
 * method, URL and body, and their `respond` handlers decide the answers. The table run compares
 * one recorded line per operation, while the tests after it install handlers that delay, refuse or
 * shorten the answers. A handler must be in place before the call it concerns.
 */
import { describe, expect, test } from 'vitest';
import { Lib } from '#desktop/support/lib';
import { useTestHome } from '#desktop/support/testing/use-test-home';
import { providerApi } from '../provider-api';
import { answer } from '../testing/recording-server';
import { useRecordingCloud } from '../testing/use-recording-cloud';
import { ApiKeysApi } from './api-keys.api';
import { AuthApi } from '../rest/auth.api';
import { CommandApi } from './command.api';
import { DeploymentApi } from './deployment.api';
import { EsriIdentityApi } from './esri-identity.api';
import { EsriApi } from './esri.api';
import { EventApi } from './event.api';
import { MapPositionApi } from './map-position.api';
import { MiscApi } from './misc.api';
import { MovebankApi } from './movebank.api';
import { NotificationApi } from './notification.api';
import { ParameterApi } from './parameter.api';
import { ShareApi } from './share.api';
import { StoredFilterApi } from './stored-filter.api';
import { UserItemApi } from './user-item.api';
import { UserApi } from './user.api';
import { WebItemApi } from './web-item.api';

const home = useTestHome();
/**
 * The expectations compare whole request lists, so they hold only if a test starts with an empty
 * record.
 */
const cloud = useRecordingCloud(home);
/**
 * The default server is looked up at each call. `trim` drops the blank that an empty body would
 * leave, so a plain read gives `GET /user/account` with nothing after it.
 */
const received = (server = cloud.api) =>
  server.requests.map(({ method, url, body }) => `${method} ${url} ${body}`.trim());

/** The clients pass records through unread, so one small record stands for all of them. */
const record = { id: 7, animalId: 3 } as never;
/**
 * Bodies are compared as text, so a client that added, dropped or reordered a field would fail.
 * The 7 also shows up in paths such as `/user/deployments/7`, and the 3 in
 * `/user/animals/3/deployments`.
 */
const json = JSON.stringify(record);
/**
 * Sent as a body these read `[5,7]`, in a query `5,7`.
 */
const ids = [5, 7];
/**
 * Covers three cases at once: `count` is undefined and must vanish from the query, the filter has
 * two values and must repeat its key, and the device ids must travel in the body instead.
 */
const search = { page: 0, deviceIds: ids, count: undefined, commandStateFilter: ['CREATED', 'CANCELED'] } as never;
/**
 * The tail shared by the search and the count, which must send the same query and body for the
 * same search.
 */
const searchQuery = '?page=0&commandStateFilter=CREATED&commandStateFilter=CANCELED [5,7]';

// prettier-ignore
const operations: [expected: string, call: () => Promise<unknown>, mayBeEmpty?: true][] = [
  ['GET /user/collars/groups', () => UserItemApi.getAll('collarGroup')],
  ['GET /user/drop-offs/7', () => UserItemApi.get('dropOff', 7)],
  [`POST /user/animals ${json}`, () => UserItemApi.add('animal', record, false)],
  [`POST /user/animals?applyCollarRoles=true ${json}`, () => UserItemApi.add('animal', record, true)],
  [`PUT /user/animals/groups/7 ${json}`, () => UserItemApi.update('animalGroup', record)],
  [`PUT /user/traps/groups/7?removeAccess=false ${json}`, () => UserItemApi.update('trapGroup', record, false)],
  ['DELETE /user/kx9-sensors/7', () => UserItemApi.delete('kx9Sensor', 7)],
  [`POST /user/traps/send-permission-request [${json}]`, () => UserItemApi.requestPermission('trap', [record])],
  ['GET /user/collars/shares/requests', () => UserItemApi.getMyRequestedShares('collar')],
  [`POST /user/collars/shares/requests/deny [${json}]`, () => UserItemApi.denyRequestedShares('collar', [record])],
  [`POST /user/collars/shares/requests/withdraw [${json}]`, () => UserItemApi.withdrawRequestedShares('collar', [record])],
  ['POST /user/collars/pass-ownership?id=7&newSelfRole=READER a@b.c', () => UserItemApi.passOwnership('collar', 7, 'a@b.c', 'READER')],
  ['POST /user/animals/pass-ownership?id=7 a@b.c', () => UserItemApi.passOwnership('animal', 7, 'a@b.c', 'ANIMAL_READER')],

  ['GET /web/animals?withAdditionalFields=true', () => WebItemApi.getAll('animal')],
  ['GET /web/devices/cameras?withParameterData=true&deviceIdsFilter=5,7', () => WebItemApi.getWithParameterData('camera', ids)],
  ['GET /web/devices/data-loggers?withAdditionalFields=true&withParameterData=true', () => WebItemApi.getEverything('dataLogger')],
  ['GET /web/devices/external-sensors/7', () => WebItemApi.get('externalSensor', 7)],
  [`POST /web/devices/configuration-devices ${json}`, () => WebItemApi.add('configurationDevice', record)],
  [`PUT /web/devices/collars/7 ${json}`, () => WebItemApi.update('collar', record)],
  ['POST /web/devices/collars/tarvola/activate-devices?confirmChanges=false&confirmAdditionalFee=false [5,7]', () => WebItemApi.activateDevices('collar', ids), true],
  ['POST /web/devices/traps/tarvola/deactivate-devices?confirmChanges=false&confirmFeeForReactivation=true [5,7]', () => WebItemApi.deactivateDevices('trap', ids, false, true), true],

  ['GET /user/collars/7/shares', () => ShareApi.get('collar', 7)],
  [`POST /user/collars/7/shares [${json}]`, () => ShareApi.add('collar', 7, [record])],
  [`PUT /user/collars/7/shares [${json}]`, () => ShareApi.update('collar', 7, [record])],
  [`POST /user/collars/7/shares/delete [${json}]`, () => ShareApi.delete('collar', 7, [record]), true],
  ['POST /user/collars/7/shares/delete?removeAccess=false []', () => ShareApi.delete('collar', 7, [], true), true],

  ['GET /user/deployments', () => DeploymentApi.getAll()],
  ['GET /user/deployments/7', () => DeploymentApi.get(7)],
  ['GET /user/animals/7/deployments', () => DeploymentApi.getByAnimal(7)],
  ['GET /user/collars/7/deployments', () => DeploymentApi.getByCollar(7)],
  [`POST /user/animals/3/deployments ${json}`, () => DeploymentApi.add(record)],
  [`PUT /user/deployments/7 ${json}`, () => DeploymentApi.update(record, false)],
  ['DELETE /user/deployments/7?confirmAnimalDeletion=true', () => DeploymentApi.delete(7, true)],

  ['GET /user/account', () => UserApi.get()],
  [`PUT /user/account ${json}`, () => UserApi.update(record)],
  ['GET /user/account/userpreferences', () => UserApi.getPreferences()],
  [`PUT /user/account/userpreferences ${json}`, () => UserApi.setPreferences(record)],
  ['GET /selection', () => UserApi.getSelection()],
  ['PUT /selection/treeview/nodes [5,7]', () => UserApi.updateSelectedIds(ids)],
  ['PUT /selection/treeview/tab collars', () => UserApi.updateSelectedTab('collars'), true],
  ['PUT /selection/groups/collar-group 0', () => UserApi.updateSelectedGroup('collarGroup', 0)],

  [`POST /user/filter-storage?filterPage=ANIMALS ${json}`, () => StoredFilterApi.add('ANIMALS', record), true],
  [`PUT /user/filter-storage/7 ${json}`, () => StoredFilterApi.edit(7, record), true],
  ['DELETE /user/filter-storage/7', () => StoredFilterApi.delete(7), true],

  ['GET /user/api-keys', () => ApiKeysApi.getAllApiKeys()],
  [`POST /user/api-keys ${json}`, () => ApiKeysApi.createApiKey(record)],
  ['DELETE /user/api-keys/a%2Fb', () => ApiKeysApi.revokeApiKey('a/b'), true],

  [`POST /web/events/gps/get-data ${json}`, () => EventApi.getByCollar('Position', record)],
  [`POST /web/events/mor/get-data-by-animals ${json}`, () => EventApi.getByAnimal('Mortality', record)],
  [`POST /web/events/trap/get-count ${json}`, () => EventApi.countByCollar('Trap', record)],
  [`POST /web/events/clg/get-count-by-animals ${json}`, () => EventApi.countByAnimal('CollarLog', record)],
  ['GET /wildlife/current-max-id', () => EventApi.maxId()],
  [`POST /uploadCollector/customer-wildlife-event-upload {"gpsPositions":[${json}]}`, () => EventApi.upload('Position', [record]), true],
  [`POST /web/events/gps/map/get-data ${json}`, () => MapPositionApi.getByCollar(record)],
  [`POST /web/events/gps/map/get-data-by-animals ${json}`, () => MapPositionApi.getByAnimal(record)],

  [`POST /web/commands${searchQuery}`, () => CommandApi.get(search)],
  [`POST /web/commands/count${searchQuery}`, () => CommandApi.count(search)],
  ['GET /web/devices/collars/get-remote-device-commands?deviceIds=5,7', () => CommandApi.getRemote(ids)],
  ['GET /web/devices/collars/get-remote-schedules?deviceIds=5,7', () => CommandApi.getRemoteSchedules(ids)],
  ['GET /web/devices/collars/get-remote-parameters?deviceIds=5,7', () => CommandApi.getRemoteParameter(ids)],
  [`POST /web/commands/offline ${json}`, () => CommandApi.upload(record), true],
  ['GET /web/schedule-templates', () => CommandApi.getScheduleTemplates()],
  [`POST /web/schedule-templates ${json}`, () => CommandApi.addScheduleTemplate(record)],
  [`PUT /web/schedule-templates ${json}`, () => CommandApi.editScheduleTemplate(record)],
  ['DELETE /web/schedule-templates/a%2Fb', () => CommandApi.deleteScheduleTemplate('a/b'), true],
  ['POST /device-storage/schedules/from-xml-string?scheduleType=GPS ["<a/>"]', () => CommandApi.scheduleFromXmlString('GPS', ['<a/>'])],
  ['POST /device-storage/schedules/from-xml-string?scheduleType=VHF&confirmDefaultSkipCountIsNotSupported=false []', () => CommandApi.scheduleFromXmlString('VHF', [], false)],
  [`POST /web/commands/remote ${json}`, () => CommandApi.addRemoteCommand(record)],
  ['POST /web/commands/remote/cancel 7', () => CommandApi.cancelRemoteCommand(7)],
  [`POST /web/commands/remote/validate ${json}`, () => CommandApi.validateRemoteCommand(record)],

  ['GET /device-storage/customer/parameters', () => ParameterApi.get('Parameter')],
  ['GET /device-storage/parameter-list-version', () => ParameterApi.getParameterVersion(), true],
  ['GET /device-storage/firmware-versions/7/customer/download-binary', () => ParameterApi.getFirmwareBinary('7'), true],

  ['GET /web/gmak', () => MiscApi.gmak()],
  ['POST /user/report-issue?subject=a%26b&description=&applicationDescription=Tarvola%20Desktop%202.368.8', () => MiscApi.reportIssue('a&b', '', []), true],
  ['GET /device-storage/animal-species-customers', () => MiscApi.getAnimalSpecies()],
  [`POST /user/json-logs ${json}`, () => MiscApi.addJsonLog(record), true],
  ['GET /web/devices/collars/shared-motion-files', () => MiscApi.getSharedMotionFiles()],
  ['GET /web/devices/collars/shared-motion-files/a%20b%2Fc/download-url', () => MiscApi.getSharedMotionFileDownloadUrl('a b/c')],

  ['GET /web/rest/movebank/account', () => MovebankApi.get()],
  ['POST /web/rest/movebank/account {"movebankUsername":"ada","deviceList":[]}', () => MovebankApi.set('ada')],
  ['PATCH /web/rest/movebank/account {"movebankUsername":"ada"}', () => MovebankApi.update('ada')],
  ['DELETE /web/rest/movebank/account', () => MovebankApi.delete(), true],
  ['POST /web/rest/movebank/account/forwarding-devices [5,7]', () => MovebankApi.addDevices(ids)],
  ['DELETE /web/rest/movebank/account/forwarding-devices [5,7]', () => MovebankApi.removeDevices(ids)],
  ['POST /web/rest/movebank/dataupload/data [5,7]', () => MovebankApi.syncDevices(ids), true],

  ['POST /web/rest/notifications/rules/get-by-devices [5,7]', () => NotificationApi.getDevicesRules(ids)],
  [`POST /web/rest/notifications/addresses ${json}`, () => NotificationApi.addAddress(record)],
  [`POST /web/rest/notifications/rules ${json}`, () => NotificationApi.addRule(record)],
  ['DELETE /web/rest/notifications/rules/7', () => NotificationApi.deleteRule(7)],
  ['POST /web/rest/notifications/rules/delete-multiple [5,7]', () => NotificationApi.deleteRules(ids)],

  ['GET /web/esri', () => EsriApi.get(), true],
  ['POST /web/esri?url=a%3Fb%26c', () => EsriApi.addEsriProject('a?b&c')],
  ['PUT /web/esri/change-url?url=a%2Fb', () => EsriApi.changeEsriProjectUrl('a/b')],
  ['DELETE /web/esri', () => EsriApi.deleteEsriProject(), true],
  ['PUT /web/esri/add-device?deviceId=7', () => EsriApi.addDeviceToEsriProject(7)],
  ['DELETE /web/esri/delete-device?deviceId=7', () => EsriApi.deleteDeviceFromEsriProject(7)],
  [`POST /user/esri/exchange ${json}`, () => EsriIdentityApi.exchange(record)],
  ['GET /user/esri/session', () => EsriIdentityApi.getSession()],
  ['DELETE /user/esri/session', () => EsriIdentityApi.deleteSession(), true],
  ['GET /user/esri/token', () => EsriIdentityApi.getAccessToken()],
];

// A row passes when its call resolves and leaves exactly one request, apart from lookups, that
// equals the expected text. The text doubles as the name of the test.
test.each(operations)('%s', async (expected, call, mayBeEmpty) => {
  // A GET counts as a lookup only where the row expects another method. For `POST /user/api-keys`
  // a GET of the present keys is set aside, while for `GET /user/api-keys` the same request is the
  // one under test.
  const isList = ({ method }: { method: string }) => method === 'GET' && !expected.startsWith(method);
  // Reads get an empty list and writes a record with an id. The map positions are read by POST, so
  // their path is what marks them as wanting a list.
  const full = ({ method }: { method: string }) => (method === 'GET' || expected.includes('/map/') ? [] : { id: 7 });
  // Rows marked `mayBeEmpty` get an empty body, which their clients must accept. A lookup made on
  // the way still gets `[]`, since it needs a list even when the operation itself needs no answer.
  cloud.api.respond = (response, request) =>
    answer(mayBeEmpty && !isList(request) ? '' : full(request))(response, request);
  // A rejection here fails the row too, so the client must also cope with the answer it gets.
  await call();
  // Some creations look at the list first.
  expect(received().filter((_, index) => !isList(cloud.api.requests[index]))).toEqual([expected]);
});

test('account requests go to the authentication host and fail with its whole answer', async () => {
  // Both calls run before the refusal is installed below, and so meet the server's usual answer.
  await AuthApi.resetPassword('ada');
  await AuthApi.resendActivation('ada');
  cloud.auth.respond = answer('{"taken":true}', 400);
  // The rejection is a plain string and not an `Error`, which is why `toBe` can compare it in
  // full.
  await expect(AuthApi.register(record)).rejects.toBe(
    'api post to /api/auth/registration failed with error: client. Status: 400 Bad Request. Message: {"taken":true}.',
  );
  // These are recorded by `cloud.auth`, not by `cloud.api`. The refused registration appears once,
  // so a 400 is not followed by another attempt.
  expect(received(cloud.auth)).toEqual([
    'POST /api/auth/reset-password {"username":"ada"}',
    'POST /api/auth/resend-activation-link {"username":"ada"}',
    `POST /api/auth/registration ${json}`,
  ]);
});

describe('deleting animals', () => {
  // Starts the deletions without awaiting one before the next, so that they fall into the same
  // collecting time. The promises come back in the order of the ids.
  const deleteAll = (...animalIds: number[]) => animalIds.map((id) => UserItemApi.delete('animal', id));

  test('is one request for those that come together, and the next for a later one', async () => {
    // Holds back the answer to the first request, so that animal 4 is deleted while that request
    // is still under way.
    const firstAnswer = Promise.withResolvers<void>();
    // The second request uses this handler as well, but by then the promise is resolved and the
    // answer follows at once.
    cloud.api.respond = (response) => firstAnswer.promise.then(() => response.end('[]'));
    const together = deleteAll(3, 1, 2);
    // The batch is closed just before its request is sent, so once the request has arrived a new
    // deletion can no longer join it. Without this wait, 4 would travel with 3, 1 and 2.
    await expect.poll(() => cloud.api.requests).toHaveLength(1);
    const later = deleteAll(4);
    // Must come after the deletion of 4 has started, or the test would not show that a batch in
    // flight is left alone.
    firstAnswer.resolve();
    // The server answers `[]`, so the ids in the results come from the callers' own arguments.
    expect(await Promise.all([...together, ...later])).toEqual([{ id: 3 }, { id: 1 }, { id: 2 }, { id: 4 }]);
    // The ids stand in the order of the calls, unsorted.
    expect(received()).toEqual([
      'POST /user/animals/multiple/deletion [3,1,2]',
      'POST /user/animals/multiple/deletion [4]',
    ]);
  });

  test('fails for every caller of a refused request, which may miss only one of the animals', async () => {
    // The handler refuses whatever is asked, so a look at the remaining animals cannot turn the
    // failure into a success either.
    cloud.api.respond = answer({}, 404);
    // Both callers await the same request, so one 404 rejects both. The expectations are attached
    // in the same step that starts the deletions, which leaves no rejection unhandled.
    await Promise.all(deleteAll(1, 2).map((deletion) => expect(deletion).rejects.toContain('client. Status: 404')));
  });
});

// For a single record a 404 means that the goal is reached. The batch of animals above differs,
// because there a 404 does not tell which of the ids was missing.
test('a deletion of what is no longer there has succeeded', async () => {
  cloud.api.respond = answer({ message: 'It was not found.' }, 404);
  // `Promise.all` is the check itself: one rejected deletion would fail the test.
  await Promise.all([
    UserItemApi.delete('collarGroup', 1),
    DeploymentApi.delete(1),
    ApiKeysApi.revokeApiKey('a'),
    CommandApi.deleteScheduleTemplate('a'),
    StoredFilterApi.delete(1),
    NotificationApi.deleteRule(1),
  ]);
  // Six deletions make six requests, so a 404 leads neither to a repetition nor to a lookup.
  expect(cloud.api.requests).toHaveLength(6);
});

test('parameter data of 250 devices comes in order from three requests, whichever is answered first', async () => {
  // Holds the unsent answers, the latest request first.
  const pending: (() => void)[] = [];
  cloud.api.respond = (response, { url }) => {
    // Answers with the ids that were asked for, taken from the text after the last `=`. A URL
    // ending in `deviceIdsFilter=5,7` gives `[5,7]`, which works as long as that parameter stands
    // last.
    pending.unshift(() => response.end(`[${url.split('=').at(-1)}]`));
    // Nothing is answered until the third request is in, so a client that waited for one answer
    // before the next request would hang here. The answers then go out in reverse, the third
    // request's first.
    if (pending.length === 3) pending.forEach((finish) => finish());
  };
  // The ids run from 0 to 249, so any part out of place shows in the comparison.
  const deviceIds = Array.from({ length: 250 }, (_, index) => index);
  expect(await WebItemApi.getWithParameterData('collar', deviceIds)).toEqual(deviceIds);
  // No ids must mean no request. Without a filter the URL could ask for all devices, and the count
  // below would be 4.
  expect(await WebItemApi.getWithParameterData('collar', [])).toEqual([]);
  expect(cloud.api.requests).toHaveLength(3);
});

// The three answers hold no body, a JSON `null` and a bare id. The caller must get the same full
// record from each.
test.each([
  { status: 204, body: '' },
  { status: 200, body: 'null' },
  { status: 200, body: '{"id":9}' },
])('a new deployment is whole when the cloud answers $status "$body"', async ({ status, body }) => {
  // Has no id, as the cloud assigns it.
  const deployment = { animalId: 3, collarId: 5, startDate: '2024-05-01T00:00:00Z', comment: 'limps' };
  // Only the POST gets the sparse answer. A GET finds the stored deployment with its id 9.
  cloud.api.respond = (response, request) =>
    (request.method === 'POST' ? answer(body, status) : answer([{ ...deployment, id: 9 }]))(response, request);
  // Finds the new record among the deployments of collar 5, the one used above.
  const findMade = async () => (await DeploymentApi.getByCollar(5))[0];
  // With the 204 and the `null` the POST names no id, so the 9 can come only from the list that
  // the GET returns.
  expect(await DeploymentApi.add(deployment, findMade)).toEqual({ ...deployment, id: 9 });
});

test('stored filters say which page they came from', async () => {
  // The answers carry an id and no page, so `filterPage` in the result must be added by the client
  // from the page it asked for. The request for `COLLARS` gives 1, another page 2.
  cloud.api.respond = (response, { url }) => response.end(`[{"id":${url.endsWith('=COLLARS') ? 1 : 2}}]`);
  // Collar filters come before animal filters, and the comparison fixes that order.
  expect(await StoredFilterApi.get()).toEqual([
    { id: 1, filterPage: 'COLLARS' },
    { id: 2, filterPage: 'ANIMALS' },
  ]);
});

test("the provider's command upload goes offline instead of failing when the cloud is out of reach", async () => {
  // With the server stopped the connection itself fails, so there is no status or body to judge
  // by, unlike the refusals above.
  await cloud.api.stop();
  // The upload resolves without a value, so a caller learns of the failed connection from
  // `Lib.offline` and not from a rejection.
  expect(await providerApi.Command.upload(record)).toBeUndefined();
  expect(Lib.offline).toBe(true);
});
