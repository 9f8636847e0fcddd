/*
 * Describes the calls that pass collar data on to Movebank and Esri, the Esri sign-in, and the
 * rules for notifications. The sign-in runs in steps: `authorize` answers the address it ended on,
 * `exchange` turns a request into an access token, and later calls can ask for the session or a
 * token. The other tables do not take a token as an argument.
 */
import type { EsriProjectDto, MovebankAccountDto } from '../../records/account/forwarding';
import type { EsriAccessTokenDto, EsriExchangeRequestDto, EsriSessionDto } from '../../records/account/map-identity';
import type {
  NewNotificationAddressDto,
  NewNotificationRuleDto,
  NotificationAddressDto,
  NotificationRuleDto,
} from '../../records/account/notification';
import { type } from '../placeholder';

/**
 * `set` and `update` have the same signature, so the compiler does not notice when one is used for
 * the other. `syncDevices` answers nothing, unlike adding and removing.
 */
export const movebank = () => ({
  get: type<() => MovebankAccountDto>(),
  set: type<(movebankUsername: string) => MovebankAccountDto>(),
  update: type<(movebankUsername: string) => MovebankAccountDto>(),
  delete: type<() => void>(),
  /** Both answer the collars whose data is forwarded afterwards. */
  addDevices: type<(deviceIds: number[]) => number[]>(),
  removeDevices: type<(deviceIds: number[]) => number[]>(),
  syncDevices: type<(deviceIds: number[]) => void>(),
});

/**
 * The project is optional only in `getEsriProject`. Changes to its address or devices answer the
 * project itself, so a caller can take over the result without another request.
 */
export const esri = () => ({
  getEsriProject: type<() => EsriProjectDto | undefined>(),
  changeEsriProjectUrl: type<(url: string) => EsriProjectDto>(),
  addEsriProject: type<(url: string) => EsriProjectDto>(),
  deleteEsriProject: type<() => void>(),
  addDeviceToEsriProject: type<(deviceId: number) => EsriProjectDto>(),
  deleteDeviceFromEsriProject: type<(deviceId: number) => EsriProjectDto>(),
});

/**
 * A caller must check for `undefined` before it goes on from `authorize` to `exchange`.
 */
export const esriIdentity = () => ({
  /** Answers the address that ended the sign-in, or nothing when the window was closed first. */
  authorize: type<(authorizeUrl: string, redirectUri: string) => string | undefined>(),
  exchange: type<(request: EsriExchangeRequestDto) => EsriAccessTokenDto>(),
  getSession: type<() => EsriSessionDto>(),
  deleteSession: type<() => void>(),
  getAccessToken: type<() => EsriAccessTokenDto>(),
});

/**
 * Deleting a single rule may answer `undefined`, while deleting several answers a list.
 */
export const notification = () => ({
  getDevicesRules: type<(collarIds: number[]) => NotificationRuleDto[]>(),
  addAddress: type<(address: NewNotificationAddressDto) => NotificationAddressDto>(),
  addRule: type<(rule: NewNotificationRuleDto) => NotificationRuleDto>(),
  deleteRule: type<(ruleId: number) => NotificationRuleDto | undefined>(),
  deleteRules: type<(ruleIds: number[]) => NotificationRuleDto[]>(),
});
