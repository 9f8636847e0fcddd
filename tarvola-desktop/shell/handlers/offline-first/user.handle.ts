import { ItemHelpGeneric } from '#common/channel/item-help-generic';
import { ErrorEnum } from '#common/error.enum';
import { preferenceSettings } from '#common/records/account/preferences';
import { withEdits } from '#common/records/edits';
import { Check } from '#desktop/database/checks/check';
import { OwnEdits, type OwnRowClass } from '#desktop/database/dao/own-edits';
import { UserDao } from '#desktop/database/dao/user.dao';
import { UserPreferencesEntity } from '#desktop/database/entities/account/user-preferences.entity';
import { UserSelectionEntity } from '#desktop/database/entities/account/user-selection.entity';
import { UserEntity } from '#desktop/database/entities/account/user.entity';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UserApi } from '#desktop/sync/clients/user.api';
import { HandleHelp } from '../handle.help';
import { ActionHelp } from './action.help';

/** Nothing is queued: the row itself waits for the cloud with what was changed in it. */
function cloudThenLocal<Dto extends object, Args extends unknown[], Result>(
  subject: string,
  rowClass: OwnRowClass<Dto>,
  cloud: (...args: Args) => Promise<unknown>,
  local: (...args: Args) => Promise<Result>,
) {
  return (...args: Args) =>
    ActionHelp.inOrder(
      subject,
      () => cloud(...args),
      (accepted) => (accepted ? local(...args) : OwnEdits.add(rowClass, () => local(...args))),
    );
}

/** Changes one of the user's own records, which may have been changed on another computer since the last run. */
function editOwn<Dto extends { id?: number }>(
  subject: string,
  rowClass: OwnRowClass<Dto>,
  cloud: { read(): Promise<Dto>; write(record: Dto): Promise<Dto> },
  store: (record: Dto) => Promise<Dto>,
  settings?: (keyof Dto & string)[][],
) {
  return (record: Dto, former?: Dto) => {
    // The page may have known the record as it was before the change that has just been stored.
    const readEdited = async () => {
      const stored = former && (await SelectQuery.own(rowClass))?.toDto();
      return stored ? withEdits(stored, former, record, settings) : record;
    };
    const noteEdits = async () => OwnEdits.note(rowClass, await readEdited());
    return ActionHelp.inOrder(
      subject,
      async () => cloud.write(await ActionHelp.merge(record, noteEdits(), cloud.read)),
      (accepted) =>
        accepted
          ? OwnEdits.end(rowClass, () => store({ ...accepted.answer, id: record.id }))
          : OwnEdits.add(rowClass, async () => store(await readEdited())),
    );
  };
}

export class UserHandle {
  static set(): void {
    for (const channel of ['get', 'getPreferences', 'getSelection'] as const) {
      HandleHelp.direct(channel, UserDao, 'user');
    }
    const account = { read: UserApi.get, write: UserApi.update };
    const updateAccount = editOwn('account', UserEntity, account, UserDao.update);
    HandleHelp.do('user', 'update', (user) => updateAccount(user));
    const preferences = { read: UserApi.getPreferences, write: UserApi.setPreferences };
    HandleHelp.do(
      'user',
      'setPreferences',
      editOwn('preferences', UserPreferencesEntity, preferences, UserDao.setPreferences, preferenceSettings),
    );
    HandleHelp.do(
      'user',
      'updateSelectedIds',
      cloudThenLocal('selected ids', UserSelectionEntity, UserApi.updateSelectedIds, UserDao.updateSelectedIds),
    );
    HandleHelp.do(
      'user',
      'updateSelectedTab',
      cloudThenLocal('selected tab', UserSelectionEntity, UserApi.updateSelectedTab, UserDao.updateSelectedTab),
    );
    const selectGroup = cloudThenLocal(
      'selected group',
      UserSelectionEntity,
      UserApi.updateSelectedGroup,
      UserDao.updateSelectedGroup,
    );
    HandleHelp.do('user', 'updateSelectedGroup', (groupTarget, groupId) => {
      // The cloud client's own refusal would count as a cloud that is out of reach.
      Check.do(ItemHelpGeneric.isGroup(groupTarget), ErrorEnum.INVALID_INPUT);
      return selectGroup(groupTarget, groupId);
    });
  }
}
