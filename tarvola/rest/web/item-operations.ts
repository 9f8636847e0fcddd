/*
 * Builds endpoint descriptions that several device classes have in common, so that a class
 * supplies only its base path, its record type and the name of its update body. The results are
 * plain objects, which a class passes on whole or spreads beside its own operations.
 */
import { json, list, noAccept } from '../frame/answers';
import { get, post, put } from '../frame/operation';
import { body, flag, idsBody, int64Path, optionalQuery } from '../frame/parameters';

/** The operations that all eight device classes have. */
export function deviceOperations<Dto>(base: string, updateBody = 'deviceDto') {
  // With the base `/devices/traps`, `getById` and `update` both use `/devices/traps/{id}` and
  // differ in the HTTP method and the body. `Dto` shapes the types only and has no effect at run
  // time.
  return {
    getDataWithAggregatedInformation: get(
      base,
      [flag('withAdditionalFields'), flag('withParameterData'), optionalQuery<readonly number[]>('deviceIdsFilter')],
      list<Dto>(),
    ),
    getById: get(`${base}/{id}`, [int64Path('id')], json<Dto>()),
    update: put(`${base}/{id}`, [int64Path('id'), body<Partial<Dto>>(updateBody)], json<Dto>()),
    getAvailableDeviceFeatures: post(`${base}/get-available-device-type-features`, [body('requestBody')]),
  };
}

/** The service refuses with a question until the flags say that the user has agreed. */
export function airtimeOperations(base: string) {
  // `as const` keeps these lists as tuples, so each position holds its own parameter type instead
  // of a union of all three.
  const activation = [idsBody(), flag('confirmChanges'), flag('confirmAdditionalFee')] as const;
  const deactivation = [idsBody(), flag('confirmChanges'), flag('confirmFeeForReactivation')] as const;
  return {
    activateDevicesFromTarvola: post(`${base}/tarvola/activate-devices`, activation, noAccept),
    deactivateDevicesFromTarvola: post(`${base}/tarvola/deactivate-devices`, deactivation, noAccept),
    activateDevicesFromMyQuillmark: post(`${base}/my-quillmark/activate-devices`, activation, noAccept),
    deactivateDevicesFromMyQuillmark: post(`${base}/my-quillmark/deactivate-devices`, deactivation, noAccept),
  };
}
