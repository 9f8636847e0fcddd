/*
 * Declares the request channels for signing in, the user's record and selection, stored filters
 * and API keys. Each table is a function, so that every call gives a new object that callers may
 * fill. The entries are null at run time; their signatures supply the argument and result types of
 * handlers and bridge. Results are written plain, as the bridge type adds the promise.
 */
import type { ApiKeyCreationRequestDto, ApiKeyDto, CreatedApiKeyDto } from '../../records/account/api-key';
import type { LoginDto, RegistrationDto } from '../../records/account/auth';
import type { UserPreferencesDto } from '../../records/account/preferences';
import type { FilterPage, StoredFilterDto, StoredFilterInputDto } from '../../records/account/stored-filter';
import type { UserDto, UserSelectionDto } from '../../records/account/user';
import type { ItemTarget } from '../../records/enumerations/item';
import { type } from '../placeholder';

/**
 * An `unknown` result has to be checked before a caller can use it, while `void` promises none.
 */
export const auth = () => ({
  login: type<(login: LoginDto) => void>(),
  resetPassword: type<(username: string) => unknown>(),
  resendActivation: type<(username: string) => unknown>(),
  register: type<(registration: RegistrationDto) => unknown>(),
  logout: type<() => void>(),
});

/**
 * The member name becomes part of the name on the wire, as in 'user.get', so renaming one changes
 * the channel. The getters may answer undefined.
 */
export const user = () => ({
  get: type<() => UserDto | undefined>(),
  update: type<(user: UserDto) => UserDto>(),
  /** An edit holds only what the user has changed, also the fields that were emptied. Without one, all of the record counts. */
  setPreferences: type<(preferences: UserPreferencesDto, edit?: UserPreferencesDto) => UserPreferencesDto>(),
  getPreferences: type<() => UserPreferencesDto | undefined>(),
  getSelection: type<() => UserSelectionDto | undefined>(),
  updateSelectedIds: type<(ids: number[]) => UserSelectionDto['selectedTreeviewNodes']>(),
  updateSelectedTab: type<(tab: string) => UserSelectionDto['selectedTreeviewTab']>(),
  updateSelectedGroup: type<(groupTarget: ItemTarget, groupId: number) => number | null | undefined>(),
});

/**
 * Both add and edit may answer without a filter, so callers must allow for undefined.
 */
export const storedFilter = () => ({
  get: type<(filterPage: FilterPage) => StoredFilterDto[]>(),
  add: type<(filterPage: FilterPage, filter: StoredFilterInputDto) => StoredFilterDto | undefined>(),
  edit: type<(id: number, filter: StoredFilterInputDto) => StoredFilterDto | undefined>(),
  delete: type<(id: number) => unknown>(),
});

/**
 * Keys are identified by a string, unlike the numbered filters above. Creating one answers with a
 * type of its own, not that of the list.
 */
export const apiKeys = () => ({
  getAllApiKeys: type<() => ApiKeyDto[]>(),
  createApiKey: type<(request: ApiKeyCreationRequestDto) => CreatedApiKeyDto>(),
  revokeApiKey: type<(id: string) => void>(),
});
