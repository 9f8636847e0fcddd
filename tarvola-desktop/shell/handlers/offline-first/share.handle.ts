/*
 * Registers the handlers for reading and changing the shares of an item. A change becomes an
 * upload record that ActionHelp.upload gets together with two functions, one from UserUploadSync
 * and one from LocalChange. Adding and updating also clear the requests for access that the new
 * role answers.
 */
import type { ItemTarget } from '#common/records/enumerations/item';
import type { ShareDto } from '#common/records/items/share';
import { ItemDao } from '#desktop/database/dao/item.dao';
import { ShareDao } from '#desktop/database/dao/share.dao';
import type { UploadAction } from '#desktop/database/entities/uploads/abstract-upload.entity';
import { ShareUploadEntity } from '#desktop/database/entities/uploads/share-upload.entity';
import { CatchUtil } from '#desktop/support/catch.util';
import { LocalChange } from '#desktop/sync/upload/local-change';
import { UserUploadSync } from '#desktop/sync/upload/user-upload.sync';
import { HandleHelp } from '../handle.help';
import { ActionHelp } from './action.help';
import { withTarget } from '../with-target';

const change =
  (action: UploadAction) => (target: ItemTarget, itemId: number, shares: ShareDto[], keepAccess?: boolean) =>
    ActionHelp.upload(
      new ShareUploadEntity(action, target, itemId, shares, keepAccess).toDto(),
      UserUploadSync.share,
      LocalChange.share,
    );

/** Whoever is given a role has the answer to their request for one. */
const give = (action: 'add' | 'update') => async (target: ItemTarget, id: number, shares: ShareDto[]) => {
  // The change comes first: if it throws, the requests for access stay. Shares without an email
  // are left out of the clean-up, and a failure of the clean-up doesn't turn a change that went
  // through into an error.
  const result = await change(action)(target, id, shares);
  const emails = shares.map(({ email }) => email).filter(Boolean);
  await ItemDao.removeRequestedSharesByEmail(target, id, emails).catch(CatchUtil.ignore());
  return result;
};

export class ShareHandle {
  static set(): void {
    HandleHelp.do('share', 'get', withTarget(ShareDao.get));
    HandleHelp.do('share', 'add', withTarget(give('add')));
    HandleHelp.do('share', 'update', withTarget(give('update')));
    HandleHelp.do('share', 'delete', withTarget(change('delete')));
  }
}
