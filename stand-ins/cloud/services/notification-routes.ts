/*
 * Keeps notification addresses in the accounts and notification rules in one list for the whole
 * cloud. A rule links a device to an address and carries a copy of the address's value and type.
 * Signed-in users need a role on the device to see or change its rules. A recipient can also end
 * rules without signing in, by a signed token that names the address, and there the copied value
 * is what finds the rules.
 */
import type {
  NewNotificationAddressDto,
  NewNotificationRuleDto,
  NotificationAddressDto,
  NotificationRuleDto,
} from '#common/records/account/notification';
import type { ShareRole } from '#common/records/enumerations/item';
import { signature } from '../account/tokens';
import { requireItem } from '../items/access';
import { refuse } from '../refusal';
import { type Call, ID, type OpenCall, type Route } from '../route';
import type { CloudState } from '../store/state';

const BASE = '/web/rest/notifications';

export interface UnsubscribeClaims {
  /** The recipient. */
  rv: string;
  /** Seconds since 1970. */
  exp: number;
  /**
   * The device whose rules end when the scope is not ALL.
   */
  collar?: number;
}

function requireSender(call: Call, id: number, role: ShareRole = 'DATA_MANAGER'): void {
  // An id that is not a stored trap is looked up as a collar.
  requireItem(call, call.store.item('trap', id) ? 'trap' : 'collar', id, role);
}

function addAddress(call: Call): NotificationAddressDto {
  const { type, value, description } = call.body<NewNotificationAddressDto>();
  if (!type || !value) refuse(400, 'An address needs a type and a value.');
  const { addresses } = call.account;
  const known = addresses.find((address) => address.type === type && address.value === value);
  // Adding the same type and value again gives the known address, with its first id and
  // description.
  if (known) return known;
  const address = { addressId: call.store.nextId(), type, value, description };
  addresses.push(address);
  return address;
}

function addRule(call: Call): NotificationRuleDto {
  const given = call.body<NewNotificationRuleDto>();
  requireSender(call, given.collarId);
  // The pages offer every address that they have seen on a device, whoever entered it.
  const address = call.state.accounts
    .flatMap(({ addresses }) => addresses)
    .find(({ addressId }) => addressId === given.notificationAddressId);
  if (!address) refuse(404, `Address ${given.notificationAddressId} was not found.`);
  const rules = call.state.notificationRules;
  // Each device and address id may be paired once. The same value entered in two accounts has two
  // ids and so can have two rules.
  if (rules.some((rule) => rule.collarId === given.collarId && rule.notificationAddressId === address.addressId)) {
    refuse(409, `Device ${given.collarId} already notifies ${address.value}.`);
  }
  const id = call.store.nextId();
  // The spread comes first, so an id or address copy in the body cannot replace the values set
  // here.
  const rule = { ...given, id, notificationAddressValue: address.value, notificationAddressType: address.type };
  rules.push(rule);
  return rule;
}

function rulesOf(call: Call): NotificationRuleDto[] {
  const ids = call.list<number>();
  // One device without the needed role refuses the whole list.
  for (const id of ids) requireSender(call, id, 'READER');
  return call.state.notificationRules.filter(({ collarId }) => ids.includes(collarId));
}

function deleteRules(call: Call, ids: number[]) {
  const { state } = call;
  // Every rule is found and checked before any is removed, so an unknown id in the list leaves all
  // rules in place.
  for (const id of ids) {
    const rule = state.notificationRules.find((stored) => stored.id === id) ?? refuse(404, `Rule ${id} was not found.`);
    requireSender(call, rule.collarId);
  }
  state.notificationRules = state.notificationRules.filter(({ id }) => !ids.includes(id));
  return ids.map((id) => ({ id }));
}

/** The token in the link at the foot of a notification e-mail. */
export function unsubscribeToken(state: CloudState, claims: UnsubscribeClaims): string {
  // Base64url text contains no dot, so the dot cleanly divides the payload from its signature when
  // unsubscribe splits the token.
  const payload = Buffer.from(JSON.stringify(claims)).toString('base64url');
  return `${payload}.${signature(state.tokens, payload)}`;
}

function unsubscribe(call: OpenCall): void {
  const { state } = call;
  const { token = '', scope } = call.body<{ token?: string; scope?: 'ALL' | 'COLLAR' }>();
  const [payload, given] = token.trim().split('.');
  // The signature covers the encoded payload and is compared before the payload is decoded and
  // parsed.
  if (given !== signature(state.tokens, payload)) refuse(400, 'The link is not valid.');
  const { rv, exp, collar }: UnsubscribeClaims = JSON.parse(Buffer.from(payload, 'base64url').toString());
  // The claim is in seconds, the clock in milliseconds.
  if (exp * 1000 < Date.now()) refuse(410, 'The link has expired.');
  // The condition names the rules that stay. For a token with collar 41001, the recipient's rule
  // on 41001 goes and the one on 41002 stays, unless the scope is ALL, which removes both.
  state.notificationRules = state.notificationRules.filter(
    (rule) => rule.notificationAddressValue !== rv || (scope !== 'ALL' && rule.collarId !== collar),
  );
}

export const notificationRoutes: Route[] = [
  ['POST', `${BASE}/addresses`, addAddress],
  ['POST', `${BASE}/rules`, addRule],
  ['POST', `${BASE}/rules/get-by-devices`, rulesOf],
  ['DELETE', `${BASE}/rules/${ID}`, (call) => deleteRules(call, [call.id])[0]],
  ['POST', `${BASE}/rules/delete-multiple`, (call) => deleteRules(call, call.list())],
];

export const unsubscribeRoutes: Route<OpenCall>[] = [['POST', '/notification-service/unsubscribe', unsubscribe]];
