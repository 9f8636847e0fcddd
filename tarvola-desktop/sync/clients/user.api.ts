/*
 * Exchanges the user's own settings with the cloud. Every change is a PUT with the new value as
 * its body, and none passes a search for an earlier attempt.
 */
import { ItemHelpGeneric } from '#common/channel/item-help-generic';
import { ErrorEnum } from '#common/error.enum';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import type { UserDto, UserSelectionDto } from '#common/records/account/user';
import type { ItemTarget } from '#common/records/enumerations/item';
import { send, sendForList, sendForText } from '../rest/send';

async function updateSelectedGroup(groupTarget: ItemTarget, groupId: number): Promise<number> {
  const member = ItemHelpGeneric.toMember(groupTarget);
  // Without a word for the members there is no path to send to, so the call fails before any
  // request goes out.
  if (!member) throw ErrorEnum.INVALID_INPUT;
  // The type of the answer is left open in this call, so it is converted: 42 and "42" both become
  // 42.
  return Number(await send('put', `/selection/groups/${member}-group`, { body: groupId }));
}

/** The account, its preferences and what is selected in the item tree. */
export const UserApi = {
  get: () => send<UserDto>('get', '/user/account'),
  update: (user: UserDto) => send<UserDto>('put', '/user/account', { body: user }),
  // The answer may be null or undefined, so callers must be ready for a user without preferences.
  getPreferences: () => send<UserPreferencesDto | null | undefined>('get', '/user/account/userpreferences'),
  setPreferences: (preferences: UserPreferencesDto) =>
    send<UserPreferencesDto>('put', '/user/account/userpreferences', { body: preferences }),
  // As with the preferences, there may be no selection yet.
  getSelection: () => send<UserSelectionDto | null | undefined>('get', '/selection'),
  updateSelectedIds: (ids: number[]) => sendForList<number>('put', '/selection/treeview/nodes', { body: ids }),
  updateSelectedTab: (tab: string) => sendForText('put', '/selection/treeview/tab', { body: tab }),
  updateSelectedGroup,
};
