/*
 * Registers the handlers of the `user` channels. Plain reads come from `UserDao`, while each
 * change goes to the cloud first and is then made in the local database, with the row marked for
 * upload unless the cloud accepted it. The selection changes share one row class, and so one
 * order.
 */
import { ItemHelpGeneric } from '#common/channel/item-help-generic';
import { ErrorEnum } from '#common/error.enum';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import { Check } from '#desktop/database/checks/check';
import { UserDao } from '#desktop/database/dao/user.dao';
import { UserPreferencesEntity } from '#desktop/database/entities/account/user-preferences.entity';
import { UserSelectionEntity } from '#desktop/database/entities/account/user-selection.entity';
import { UserEntity } from '#desktop/database/entities/account/user.entity';
import { LibService } from '#desktop/database/lib.service';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { UserApi } from '#desktop/sync/clients/user.api';
import { askCloud, ChangeOrder } from '#desktop/sync/upload/change-order';
import { UploadHelp } from '#desktop/sync/upload/upload.help';
import type { OwnRowClass } from '#desktop/sync/upload/user-upload.sync';
import { HandleHelp } from '../handle.help';
import { ActionHelp } from './action.help';

/** Nothing is queued: the user's row itself waits for the cloud, and goes out whole. Until then, later changes join it. */
function cloudThenLocal<Args extends unknown[], Result>(
  rowClass: OwnRowClass,
  cloud: (...args: Args) => Promise<unknown>,
  local: (...args: Args) => Promise<Result>,
) {
  // The class name is the key of the order, so changes to ids, tab and group of the selection
  // queue behind each other. An `askCloud` that throws ends the run before anything is stored
  // locally.
  return (...args: Args) =>
    ActionHelp.inOrder([rowClass.name], async () => {
      const { outcome } = await askCloud(
        () => cloud(...args),
        () => SelectQuery.doUpload(rowClass),
      );
      // Write and mark are made under the upload's lock name, so an upload holding that lock can't
      // come between them.
      return LibService.getSource().beside([UploadHelp.lockName()], async () => {
        const result = await local(...args);
        // The mark comes after the write: if `local` throws, the row isn't marked for a change it
        // doesn't hold.
        if (outcome !== 'accepted') await UpdateQuery.own(rowClass, { doUpload: true });
        return result;
      });
    });
}

/** An edit goes over the cloud's record, which is stored first: the same edit then makes the same of the stored one. */
async function sendPreferences(preferences: UserPreferencesDto, edit?: UserPreferencesDto): Promise<void> {
  // Without `edit`, `preferences` goes out whole and nothing is read. With it, a cloud record {a:
  // 1, b: 2} and an edit {b: 3} send {a: 1, b: 3}; the merge is shallow, so a nested object is
  // replaced whole.
  const current = edit && (await UserApi.getPreferences());
  if (current) await UserDao.setPreferences(current);
  await UserApi.setPreferences(edit ? { ...current, ...edit } : preferences);
}

async function storePreferences(
  preferences: UserPreferencesDto,
  edit?: UserPreferencesDto,
): Promise<UserPreferencesDto> {
  // When the cloud's record couldn't be fetched, the edit goes over whatever the local copy
  // already holds.
  return UserDao.setPreferences(edit ? { ...(await UserDao.getPreferences()), ...edit } : preferences);
}

export class UserHandle {
  static set(): void {
    HandleHelp.direct('get', UserDao, 'user');
    HandleHelp.direct('getSelection', UserDao, 'user');
    // A page that is loaded again has forgotten what is on its way.
    HandleHelp.do('user', 'getPreferences', async () => {
      // This has to be the name that `cloudThenLocal` gives to `inOrder` for preferences.
      await ChangeOrder.settledOf(UserPreferencesEntity.name);
      return UserDao.getPreferences();
    });
    // These are called without their class from here on, so they can't rely on `this`.
    const { update, updateSelectedIds, updateSelectedTab, updateSelectedGroup } = UserDao;
    HandleHelp.do('user', 'update', cloudThenLocal(UserEntity, UserApi.update, update));
    HandleHelp.do('user', 'setPreferences', cloudThenLocal(UserPreferencesEntity, sendPreferences, storePreferences));
    HandleHelp.do(
      'user',
      'updateSelectedIds',
      cloudThenLocal(UserSelectionEntity, UserApi.updateSelectedIds, updateSelectedIds),
    );
    HandleHelp.do(
      'user',
      'updateSelectedTab',
      cloudThenLocal(UserSelectionEntity, UserApi.updateSelectedTab, updateSelectedTab),
    );
    const selectGroup = cloudThenLocal(UserSelectionEntity, UserApi.updateSelectedGroup, updateSelectedGroup);
    HandleHelp.do('user', 'updateSelectedGroup', (groupTarget, groupId) => {
      // The cloud client's own refusal would count as a cloud that is out of reach.
      Check.do(ItemHelpGeneric.isGroup(groupTarget), ErrorEnum.INVALID_INPUT);
      return selectGroup(groupTarget, groupId);
    });
  }
}
