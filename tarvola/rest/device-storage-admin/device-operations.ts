/*
 * Builds the operation tables that device classes have in common, from a base path and the names
 * of their bodies. `deviceOperations` makes the shared table; `longRangeDeviceOperations` adds a
 * registration to it and fixes the keyword body. Parameter lists kept as constants let patches and
 * updates take the same confirmations.
 */
import { json, list, noAccept } from '../frame/answers';
import { del, get, patch, post, put } from '../frame/operation';
import { body, flag, int32Path, optionalQuery, query } from '../frame/parameters';

/** What a device class calls its bodies; the names show in the message about a missing one. */
interface DeviceModels {
  record: string;
  /**
   * Left out, it becomes 'deviceRequestDto', and a missing `keywords` becomes 'deviceKeywordDto'.
   */
  request?: string;
  keywords?: string;
}

const providerFlags = [
  flag('confirmCloudloopApiChanges'),
  flag('confirmAdditionalFee'),
  flag('createHardwareAndSubscriber'),
  flag('allowTimelinesForCreation'),
] as const;
/**
 * Kept apart from `providerFlags` because its place differs: the patches take `setFieldsToNull`
 * before it, while `update` takes it straight after the flags.
 */
const providerChange = flag('confirmGlobalstarProviderChange');
/**
 * `patch` and `multiPatchEdit` both spread this list after their body, so a parameter added here
 * reaches the two of them.
 */
const patchFlags = [...providerFlags, optionalQuery<readonly string[]>('setFieldsToNull'), providerChange] as const;

/** The operations that all eight device classes have. */
export function deviceOperations(
  base: string,
  { record, request = 'deviceRequestDto', keywords = 'deviceKeywordDto' }: DeviceModels,
) {
  // The name matches a placeholder: paths with `{id}` take `id`, those with `{idDevice}` take
  // `idDevice`. These braces have no dollar sign and stay in the string as text, so base '/x'
  // gives the history path '/x/{id}/history'.
  const id = int32Path('id');
  const idDevice = int32Path('idDevice');
  const forUser = flag('filterParametersForUser');
  return {
    _delete: del(`${base}/{idDevice}`, [idDevice]),
    add: post(base, [body(record)]),
    assignToBatch: post(`${base}/assign-to-batch`, [body('assignToBatch')]),
    count: post(`${base}/count/get`, [body(request)], json<number>()),
    get: post(`${base}/get`, [body(request), optionalQuery<readonly string[]>('responseFields'), forUser]),
    getAvailableDeviceFeatures: post(`${base}/get-available-device-type-features`, [body('requestBody')]),
    getById: get(`${base}/{id}`, [id, forUser]),
    getByKeywords: post(`${base}/keywords`, [
      query<number>('page'),
      query<number>('count'),
      query<string>('orderBy'),
      query<string>('orderDirection'),
      body(keywords),
    ]),
    getDeviceHistory: get(`${base}/{id}/history`, [id]),
    getDeviceIdsByKeywords: post(`${base}/get-ids-by-keywords`, [body(keywords)], list<number>()),
    getFirmwareClassVersionForDevice: get(`${base}/{id}/get-firmware-class-version`, [id]),
    getIds: post(`${base}/ids/get`, [body(request)], list<number>()),
    getLatestFirmwareVersionForDevice: get(`${base}/{id}/get-latest-firmware-version`, [id]),
    getShippedDevicesStatistic: post(`${base}/shipped-statistic`, [body(request)]),
    multiPatchEdit: patch(`${base}/multi-patch-edit`, [body(record), ...patchFlags]),
    pack: post(`${base}/pack`, [body('packDevices')]),
    patch: patch(`${base}/{idDevice}`, [idDevice, body(record), ...patchFlags]),
    recalculateDeviceProperties: post(`${base}/recalculate-device-properties`, [body('requestBody')], noAccept),
    setNfcTagUid: put(`${base}/{idDevice}/set-nfc-tag-uid`, [idDevice, body('nfcTagUid')], noAccept),
    ship: post(`${base}/ship`, [body('shipDevices')]),
    update: put(`${base}/{idDevice}`, [idDevice, body(record), ...providerFlags, providerChange]),
  };
}

/** Collars and traps report over a long-range link: they share a keyword search and register with the order service. */
export function longRangeDeviceOperations(base: string, models: Omit<DeviceModels, 'keywords'>) {
  // `keywords` is written after the spread, so it holds whatever `models` contains. `request`
  // keeps its default unless the models name one.
  return {
    ...deviceOperations(base, { ...models, keywords: 'longRangeDeviceKeywordDto' }),
    pyxRegistration: post(`${base}/pyx-registration`, [body('pyxRegistrationDto')], noAccept),
  };
}
