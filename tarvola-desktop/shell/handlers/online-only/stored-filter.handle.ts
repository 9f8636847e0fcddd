import { StoredFilterDao } from '#desktop/database/dao/stored-filter.dao';
import { StoredFilterApi } from '#desktop/sync/clients/stored-filter.api';
import { HandleHelp } from '../handle.help';
import { ActionHelp } from '../offline-first/action.help';

/** One write can change other filters too, such as the former default, so all of them are fetched again. */
function writeAndRefresh<Args extends unknown[], Answer>(write: (...args: Args) => Promise<Answer>) {
  return ActionHelp.outsideRuns(async (...args: Args) => {
    const answer = await HandleHelp.onlineOnly(() => write(...args));
    await StoredFilterDao.sync(await HandleHelp.onlineOnly(StoredFilterApi.get));
    return answer;
  });
}

export class StoredFilterHandle {
  static set(): void {
    HandleHelp.do('storedFilter', 'get', StoredFilterDao.get);
    HandleHelp.do('storedFilter', 'add', writeAndRefresh(StoredFilterApi.add));
    HandleHelp.do('storedFilter', 'edit', writeAndRefresh(StoredFilterApi.edit));
    HandleHelp.do('storedFilter', 'delete', writeAndRefresh(StoredFilterApi.delete));
  }
}
