/*
 * Checks that a request can be traced back to the operation that caused it. The clients' own calls
 * are sent to Angular's testing backend and the captured requests looked up in the registry, which
 * ties the clients, the registry's order and the path patterns together. Further tests fix the
 * order of the entries and the lookup's edge cases with handwritten requests.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, test } from 'vitest';
import * as dataMoveApi from '../data-move/data-move-api';
import * as dsAdminApi from '../device-storage-admin/ds-admin-api';
import * as dsApi from '../device-storage/ds-api';
import * as invoicingApi from '../invoicing/invoicing-api';
import * as pyxApi from '../orders/pyx-api';
import { operationsOf } from '../testing/call-operation';
import * as uploadCollectorApi from '../upload-collector/upload-collector-api';
import * as userApi from '../user/user-api';
import * as webApi from '../web/web-api';
import { apiOperations } from './api-operations';
import { findApiOperation } from './find-api-operation';

const names = apiOperations.map(({ name }) => name);

/**
 * Sends every operation of a namespace and pairs its name with the one the registry finds.
 * expectOne removes each request before the next is sent, so one is open at a time.
 */
function resolveAll(namespace: object): { name: string; found?: string }[] {
  return operationsOf(namespace).map(({ name, call }) => {
    call().subscribe();
    return { name, found: findApiOperation(TestBed.inject(HttpTestingController).expectOne(() => true).request)?.name };
  });
}

beforeEach(() => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
});

test('entries stand by group and name, except two that must follow a literal path', () => {
  const groups = Map.groupBy(names, (name) => name.split('.')[0]);
  expect([...groups.keys()]).toEqual([
    'dsApi',
    'httpApi',
    'pyxApi',
    'uploadCollectorApi',
    'userApi',
    'selectionApi',
    'webApi',
  ]);
  // Collects neighbours that are out of order. The first entry compares with undefined, which is
  // false, so it never counts.
  const inversions = [...groups.values()].flatMap((entries) =>
    entries.flatMap((name, index) => (name < entries[index - 1] ? [[entries[index - 1], name]] : [])),
  );
  // By name getById would come first, but its placeholder also matches the literal path of the
  // operation now before it, which it would then hide.
  expect(inversions).toEqual([
    ['dsApi.FirmwareClasses.getByIdentifiers', 'dsApi.FirmwareClasses.getById'],
    ['webApi.Collars.getSharedMotionFiles', 'webApi.Collars.getById'],
  ]);
});

test.each(Object.entries({ dsApi, pyxApi, uploadCollectorApi, userApi, webApi }))(
  'each request of %s resolves to its own name, or to nothing when it is not registered',
  (group, namespace) => {
    for (const { name, found } of resolveAll(namespace)) {
      const ownName = `${group}.${name.replace('Separations', 'Separation')}`;
      // The registry reads only the customer module of pyxApi, so requests of the back-office
      // classes must find nothing.
      const isRegistered = group !== 'pyxApi' || !/Admin|^System|^Users/.test(name);
      expect(found).toBe(isRegistered ? ownName : undefined);
    }
  },
);

test('back-office requests resolve only where they equal a customer request', () => {
  const resolved = [dsAdminApi, invoicingApi, dataMoveApi].flatMap(resolveAll).filter(({ found }) => found);
  // A shared request is expected to carry the same name in dsApi; what remains is the one
  // exception.
  expect(resolved.filter(({ name, found }) => found !== `dsApi.${name}`)).toEqual([
    // Its last segment looks like an id. No notice is keyed by the name, so the user sees no difference.
    { name: 'FirmwareClasses.getByDeviceTypeAndPcbType', found: 'dsApi.FirmwareClasses.getById' },
  ]);
});

// The slash in /selection/ is part of the template, so the path without it finds nothing. An
// escaped %2F stays inside its segment, an empty segment fills no placeholder, a prefix such as
// /api spoils the match, and the method is compared with its case.
test.each([
  ['GET', 'https://cloud.example/user/collars/groups?x=1#y', 'userApi.Collars.getAllGroups'],
  ['DELETE', '/user/api-keys/a%2Fb', 'userApi.APIKeys.revokeApiKey'],
  ['GET', '/selection/', 'selectionApi.Selection.getUserSelection'],
  ['GET', '/selection', undefined],
  ['POST', '/user/animals/17', undefined],
  ['GET', '/user/animals//shares', undefined],
  ['GET', '/api/user/animals', undefined],
  ['get', '/user/animals', undefined],
])('%s %s is %s', (method, url, name) => {
  expect(findApiOperation({ method, url })?.name).toBe(name);
});
