/*
 * Pins down `webApiModels`: how many models it has, the order of some enumerations' values, and
 * which enumerations must differ although their names are alike.
 */
import { expect, test } from 'vitest';
import { webApiModels } from './web-api-models';

const { Batch, CollarExternalRequest, ComProviderTimespan, DropOffExtended, Share, UserPaymentAccountRoleSimple } =
  webApiModels;

test('choices come in declaration order, and enumerations of one name stay apart', () => {
  expect(Object.keys(webApiModels)).toHaveLength(81);
  // `Object.values` follows declaration order here, so moving a member of the shared enumeration
  // fails the test even if its set of values stays the same.
  expect(Object.values(CollarExternalRequest.ComTypeFilterEnum)).toEqual([
    'IRIDIUM',
    'GLOBALSTAR',
    'NB_IOT',
    'NO_COMMUNICATION',
    'GSM',
  ]);
  expect(Object.values(Share.RoleEnum)).toEqual(['READER', 'DATA_MANAGER', 'OWNER', 'DEVICE_MANAGER']);
  expect(Object.values(UserPaymentAccountRoleSimple.RoleEnum)).toEqual(['OWNER', 'VIEWER', 'FINANCIAL']);
  expect(Batch.DropOffTypeEnum).toHaveProperty('Both');
  expect(DropOffExtended.TypeEnum).not.toHaveProperty('Both');
  expect(ComProviderTimespan.DataEnum).not.toEqual(webApiModels.DataPlanTimespan.DataEnum);
});
