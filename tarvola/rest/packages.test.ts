/*
 * Checks the generated clients of all eight namespaces against Angular's testing backend, so no
 * request reaches a network. Most tests build a call, pass it to requestOf and compare the
 * captured request's method, URL, headers or response type. The shared setup provides base paths
 * for two packages; the last group adds providers of its own to show how a base path is chosen and
 * that sister packages stay independent.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { createEnvironmentInjector, EnvironmentInjector, importProvidersFrom } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { Observable } from 'rxjs';
import { beforeEach, describe, expect, test } from 'vitest';
import * as dataMoveApi from './data-move/data-move-api';
import * as dsAdminApi from './device-storage-admin/ds-admin-api';
import * as dsApi from './device-storage/ds-api';
import { ApiConfiguration } from './frame/api-configuration';
import * as invoicingApi from './invoicing/invoicing-api';
import * as pyxApi from './orders/pyx-api';
import { operationsOf } from './testing/call-operation';
import * as uploadCollectorApi from './upload-collector/upload-collector-api';
import * as userApi from './user/user-api';
import * as webApi from './web/web-api';

/**
 * Injected on each use and not once for the file, because TestBed builds a new injector for every
 * test.
 */
const user = () => TestBed.inject(userApi.All);
const web = () => TestBed.inject(webApi.All);
const admin = () => TestBed.inject(dsAdminApi.All);
/**
 * match also takes the requests it returns off the open list, so a second call sees only what was
 * sent in between.
 */
const pending = () => TestBed.inject(HttpTestingController).match(() => true);

/**
 * HttpClient sends nothing until someone subscribes. expectOne then fails unless exactly one
 * request is open, and removes it from the list, which lets a test call this repeatedly. No answer
 * is ever flushed, so only the outgoing side is examined.
 */
function requestOf(call: Observable<unknown>) {
  call.subscribe();
  return TestBed.inject(HttpTestingController).expectOne(() => true).request;
}

// The two tokens show both accepted forms, a plain string and an array holding the path. The
// expected URLs further down start with /invoicing and /move accordingly.
beforeEach(() => {
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: invoicingApi.BASE_PATH, useValue: '/invoicing' },
      { provide: dataMoveApi.BASE_PATH, useValue: ['/move'] },
    ],
  });
});

// The counts are exact: adding or removing an operation in a package means changing its number
// here.
test.each([
  { name: 'userApi', namespace: userApi, count: 242 },
  { name: 'webApi', namespace: webApi, count: 151 },
  { name: 'dsApi', namespace: dsApi, count: 22 },
  { name: 'uploadCollectorApi', namespace: uploadCollectorApi, count: 1 },
  { name: 'dsAdminApi', namespace: dsAdminApi, count: 309 },
  { name: 'pyxApi', namespace: pyxApi, count: 89 },
  { name: 'invoicingApi', namespace: invoicingApi, count: 9 },
  { name: 'dataMoveApi', namespace: dataMoveApi, count: 6 },
])('the $count operations of $name send distinct requests with every placeholder filled', ({ namespace, count }) => {
  const requests = operationsOf(namespace).map(({ call }) => requestOf(call()));
  // Two operations with the same method and URL would collapse into one entry and leave the set
  // smaller than count. HttpRequest.url holds no params, so operations that differ only in those
  // would collapse too.
  expect(new Set(requests.map(({ method, url }) => `${method} ${url}`)).size).toBe(count);
  // A brace left in the URL means that a placeholder found no parameter of its name.
  expect(requests.filter(({ url }) => url.includes('{'))).toEqual([]);
});

// The rows fix how arguments become a URL. An empty list adds nothing and [3, 5] repeats the key;
// null is left out, while 0 and false are sent. Path text is escaped, so the slash in A/B becomes
// %2F and stays within one segment. Query values are escaped more strictly than by Angular's
// default codec, which leaves @, colon, slash and comma as they are. The query order is not always
// the argument order: moveFiles takes the fakturaCode first, yet dropOffIds leads its URL.
test.each<[string, () => Observable<unknown>]>([
  ['GET /user/collars', () => user().Collars.getAllObjects([])],
  ['GET /user/kx9-sensors?ids=3&ids=5', () => user().KX9Sensors.getAllObjects([3, 5])],
  ['DELETE /user/deployments/0', () => user().Deployments.deleteDeployment(0, null)],
  ['DELETE /user/deployments/42?confirmAnimalDeletion=false', () => user().Deployments.deleteDeployment(42, false)],
  ['DELETE /web/schedule-templates/A%2FB%201%24%26', () => web().ScheduleTemplates.deleteScheduleTemplate('A/B 1$&')],
  ['POST /web/esri?url=https%3A%2F%2Fa%40b%2Fc%2Cd%2Be', () => web().ESRI.addEsriProject('https://a@b/c,d+e')],
  ['POST /web/esri?url=', () => web().ESRI.addEsriProject('')],
  ['GET /web/devices/collars/get-remote-schedules', () => web().Collars.getRemoteSchedulesByDeviceIds([])],
  [
    'PATCH /device-storage/devices/collars/17?confirmAdditionalFee=true&setFieldsToNull=a&setFieldsToNull=b&confirmGlobalstarProviderChange=false',
    () => admin().Collars.patch(17, { color: '#fff' }, null, true, null, null, ['a', 'b'], false),
  ],
  [
    'GET /invoicing/invoice/get-unassigned-airtime-invoices?documentIdStartsWith=R&afterInstant=1970-01-01T00%3A00%3A00.000Z&customerRefNo=8',
    () => TestBed.inject(invoicingApi.Invoice).getUnassignedAirtimeInvoices(new Date(0), 8, 'R'),
  ],
  [
    'POST /move/productionTestFiles/moveFiles?dropOffIds=1&dropOffIds=2&fakturaCode=F&prioNo=3&configNo=4&onlyDropOffs=false',
    () => TestBed.inject(dataMoveApi.ProductionTestFiles).moveFiles('F', false, {}, [1, 2], 3, 4),
  ],
])('%s', (expected, call) => {
  const { method, urlWithParams } = requestOf(call());
  expect(`${method} ${urlWithParams}`).toBe(expected);
});

// The accepted type decides how the body is read: JSON, or no Accept header at all, as json, text
// types as text and the rest as blob. That is why application/xml gives a blob but text/xml,
// chosen for the same operation through httpHeaderAccept, gives text.
test.each<[string | null, string, () => Observable<unknown>]>([
  ['application/json', 'json', () => web().Users.getUser()],
  [null, 'json', () => user().StoredFilters.deleteFilter(12)],
  ['text/plain', 'text', () => web().Users.getMyEmail()],
  ['text/csv', 'text', () => web().PaymentInformation.exportAirtimeCostCsvOverview(1, 2)],
  ['application/pdf', 'blob', () => web().PaymentInformation.exportAirtimeCost(1, 2, false)],
  ['image/svg+xml', 'blob', () => web().MarkerIcon.getIconByIdAndColor(1, 'red')],
  ['*/*', 'blob', () => web().OldDeployments.getDeployments()],
  ['application/xml', 'blob', () => admin().Schedules.toXmlString({})],
  ['text/xml', 'text', () => admin().Schedules.toXmlString({}, null, 'body', false, { httpHeaderAccept: 'text/xml' })],
])('Accept %s is read as %s', (accept, responseType, call) => {
  const request = requestOf(call());
  expect([request.headers.get('Accept'), request.responseType]).toEqual([accept, responseType]);
});

test('the first missing argument fails the call itself', () => {
  // The method is applied without a this value, so the test also shows that operations work when
  // detached from their client.
  const callWith =
    (method: (...args: never[]) => unknown, ...args: unknown[]) =>
    () =>
      Reflect.apply(method, undefined, args);
  expect(callWith(admin().Collars._delete)).toThrow(
    'Required parameter idDevice was null or undefined when calling _delete.',
  );
  // The 0 counts as given, since only null and undefined are missing; the error names count
  // instead.
  expect(callWith(admin().Traps.getByKeywords, 0, null, null)).toThrow('Required parameter count was');
  expect(callWith(web().DropOffs.update, 1, null)).toThrow('Required parameter dropOffExtendedDto was');
  // The calls threw before there was an observable to subscribe to, so nothing was sent.
  expect(pending()).toEqual([]);
});

// The returned observable is cold: building it sends nothing, and two subscriptions cause two
// requests. Callers that share a result have to share the subscription.
test('a request leaves once for each subscription', () => {
  const call = web().Users.getUser();
  expect(pending()).toHaveLength(0);
  call.subscribe();
  call.subscribe();
  expect(pending()).toHaveLength(2);
});

test('holders hand out the injected instance of the class that serves the key', () => {
  // Maps each key of Items to the path segment its client must use. The keys are singular and
  // camel-cased, the segments plural and hyphenated.
  const segments = {
    collar: 'collars',
    trap: 'traps',
    dropOff: 'drop-offs',
    externalSensor: 'external-sensors',
    camera: 'cameras',
    configurationDevice: 'configuration-devices',
    dataLogger: 'data-loggers',
    kx9Sensor: 'kx9-sensors',
    animal: 'animals',
  };
  for (const kind of Object.keys(segments) as (keyof typeof segments)[]) {
    expect(requestOf(user().Items[kind].getObject(1)).url).toBe(`/user/${segments[kind]}/1`);
    // Only the segment is compared here, because toMatch with a string looks for it anywhere in
    // the URL.
    expect(requestOf(web().Items[kind].getDataWithAggregatedInformation(true)).url).toMatch(`/${segments[kind]}`);
  }
  // Maps each key of Events to the code in its path, so Position has to lead to
  // /web/events/gps/get-data.
  const codes = {
    Mortality: 'mor',
    MortalityImplant: 'mit',
    Proximity: 'prx',
    Separation: 'sep',
    Trap: 'trap',
    VaginalImplant: 'vit',
    VirtualFence: 'vfe',
    Activity: 'act',
    CollarLog: 'clg',
    Position: 'gps',
  };
  for (const type of Object.keys(codes) as (keyof typeof codes)[]) {
    expect(requestOf(web().Events[type].getData({})).url).toBe(`/web/events/${codes[type]}/get-data`);
  }
  // toBe compares identity: the holder must return the injector's own instance and not a second
  // one. The key Position and the class name GPSPositions differ, so the holder's table has to
  // link them.
  expect(web().Events.Position).toBe(TestBed.inject(webApi.GPSPositions));
  expect(admin().Items.kx9Sensor).toBe(admin().KX9Sensors);
});

describe('base paths', () => {
  // Without an argument basePath stays undefined and the token may still decide; withCredentials
  // is set either way, which makes the configuration recognisable in a request.
  const forRoot = (basePath?: string) =>
    importProvidersFrom(dsAdminApi.ApiModule.forRoot(() => new ApiConfiguration({ basePath, withCredentials: true })));
  const token = (useValue: unknown) => ({ provide: dsAdminApi.BASE_PATH, useValue });

  // The rows show the precedence. A base path in the configuration beats the token, as in the last
  // row, where /alt is ignored. Without one the token decides, as a string or as the entry of an
  // array, and [null] falls back to the package's default, /device-storage.
  test.each([
    { providers: [token('/alt')], url: '/alt/subsystems' },
    { providers: [token([null])], url: '/device-storage/subsystems' },
    { providers: [forRoot(), token(['/alt'])], url: '/alt/subsystems' },
    { providers: [forRoot(''), token('/alt')], url: '/subsystems' },
  ])('one package moves to $url and leaves its sister alone', ({ providers, url }) => {
    // Adds to the providers from beforeEach. This has to happen before the first inject, after
    // which TestBed accepts no further configuration.
    TestBed.configureTestingModule({ providers });
    expect(requestOf(admin().Subsystems.getSubsystems()).url).toBe(url);
    // dsApi has the same default path but its own token and configuration, so neither the move nor
    // withCredentials may reach it.
    expect(requestOf(TestBed.inject(dsApi.Subsystems).getSubsystems())).toMatchObject({
      url: '/device-storage/subsystems',
      withCredentials: false,
    });
  });

  test('the module passes its configuration on and refuses to be loaded twice', () => {
    TestBed.configureTestingModule({ providers: [forRoot()] });
    expect(requestOf(admin().Subsystems.getSubsystems()).withCredentials).toBe(true);
    const root = TestBed.inject(EnvironmentInjector);
    // The child injector can see the module already loaded in its parent, which is what the second
    // load trips over.
    expect(() => createEnvironmentInjector([forRoot()], root)).toThrow('ApiModule is already loaded.');
    // The guard works per package: the sister's module loads under the same parent without
    // complaint.
    expect(() => createEnvironmentInjector([importProvidersFrom(dsApi.ApiModule)], root)).not.toThrow();
  });
});
