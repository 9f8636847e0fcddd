import { ItemHelpGeneric } from '#common/channel/item-help-generic';
import { ErrorEnum } from '#common/error.enum';
import { Check } from '#desktop/database/checks/check';
import { UserDao } from '#desktop/database/dao/user.dao';
import { UserApi } from '#desktop/sync/clients/user.api';
import { HandleHelp } from '../handle.help';
import { ActionHelp } from './action.help';

/** Nothing is queued: a row that is written offline marks itself for upload. */
function cloudThenLocal<Args extends unknown[], Result>(
  subject: string,
  cloud: (...args: Args) => Promise<unknown>,
  local: (...args: Args) => Promise<Result>,
) {
  return (...args: Args) =>
    ActionHelp.inOrder(
      subject,
      () => cloud(...args),
      () => local(...args),
    );
}

export class UserHandle {
  static set(): void {
    for (const channel of ['get', 'getPreferences', 'getSelection'] as const) {
      HandleHelp.direct(channel, UserDao, 'user');
    }
    HandleHelp.do('user', 'update', cloudThenLocal('account', UserApi.update, UserDao.update));
    HandleHelp.do(
      'user',
      'setPreferences',
      cloudThenLocal('preferences', UserApi.setPreferences, UserDao.setPreferences),
    );
    HandleHelp.do(
      'user',
      'updateSelectedIds',
      cloudThenLocal('selected ids', UserApi.updateSelectedIds, UserDao.updateSelectedIds),
    );
    HandleHelp.do(
      'user',
      'updateSelectedTab',
      cloudThenLocal('selected tab', UserApi.updateSelectedTab, UserDao.updateSelectedTab),
    );
    const selectGroup = cloudThenLocal('selected group', UserApi.updateSelectedGroup, UserDao.updateSelectedGroup);
    HandleHelp.do('user', 'updateSelectedGroup', (groupTarget, groupId) => {
      // The cloud client's own refusal would count as a cloud that is out of reach.
      Check.do(ItemHelpGeneric.isGroup(groupTarget), ErrorEnum.INVALID_INPUT);
      return selectGroup(groupTarget, groupId);
    });
  }
}
