/*
 * Lets a signed-in user read and change the account's own data: profile, preferences, API keys and
 * current selection. The handlers work directly on the account that the call carries, and what
 * they return becomes the body of the answer. The table at the end binds them to method and path,
 * and the app saves the store once a changing request has succeeded.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import type { ApiKeyCreationRequestDto, CreatedApiKeyDto } from '#common/records/account/api-key';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import type { UserDto } from '#common/records/account/user';
import { refuse } from '../refusal';
import type { Call, Route } from '../route';

function updateUser(call: Call): UserDto {
  const { id, email, ignoreNotificationLimit } = call.account.user;
  // The kept members come last so that they win over the same names in the body. Tokens find their
  // account by its e-mail address, so a change of it would cut off those already issued.
  return Object.assign(call.account.user, call.body<UserDto>(), { id, email, ignoreNotificationLimit });
}

function setPreferences(call: Call): UserPreferencesDto {
  // The body replaces the old preferences as a whole: what it leaves out is gone, except the id.
  return (call.account.preferences = { ...call.body<UserPreferencesDto>(), id: call.account.user.id });
}

function createApiKey(call: Call): CreatedApiKeyDto {
  const { label, expiresAt } = call.body<ApiKeyCreationRequestDto>();
  if (!label) refuse(400, 'An API key needs a label.');
  const plainTextKey = randomBytes(24).toString('hex');
  // Only the last four of the 48 hex digits are kept. The full key is in this one answer and
  // cannot be shown again.
  const key = { id: randomUUID(), label, expiresAt, keySuffix: plainTextKey.slice(-4) };
  call.account.apiKeys.push(key);
  return { ...key, plainTextKey };
}

function revokeApiKey(call: Call): void {
  const { account } = call;
  const id = call.param('id');
  // Without this check an unknown id would pass as a success, because the filter below would just
  // remove nothing.
  if (!account.apiKeys.some((key) => key.id === id)) refuse(404, `API key ${id} was not found.`);
  account.apiKeys = account.apiKeys.filter((key) => key.id !== id);
}

const groupSelections = [
  ['animal', 'selectedAnimalGroupId'],
  ['collar', 'selectedCollarGroupId'],
] as const;

/**
 * The tab is answered as a Response because a plain string would go out as JSON, in quotes.
 */
export const accountRoutes: Route[] = [
  ['GET', '/user/account', ({ account }) => account.user],
  ['PUT', '/user/account', updateUser],
  ['GET', '/web/rest/users', ({ account }) => account.user],
  ['PUT', '/web/rest/users', updateUser],
  ['GET', '/user/account/userpreferences', ({ account }) => account.preferences],
  ['PUT', '/user/account/userpreferences', setPreferences],
  ['GET', '/user/api-keys', ({ account }) => account.apiKeys],
  ['POST', '/user/api-keys', createApiKey],
  ['DELETE', '/user/api-keys/:id', revokeApiKey],
  ['GET', '/selection', ({ account }) => account.selection],
  ['PUT', '/selection/treeview/nodes', (call) => (call.account.selection.selectedTreeviewNodes = call.list<number>())],
  ['PUT', '/selection/treeview/tab', (call) => new Response((call.account.selection.selectedTreeviewTab = call.text))],
  ...groupSelections.map(([member, field]): Route => [
    'PUT',
    `/selection/groups/${member}-group`,
    (call) => (call.account.selection[field] = call.body<number>()),
  ]),
];
