import { MovebankDao } from '#desktop/database/dao/movebank.dao';
import { MovebankApi } from '#desktop/sync/clients/movebank.api';
import { HandleHelp } from '../handle.help';
import { repeatLocally } from './local-copy';

export class MovebankHandle {
  static set(): void {
    HandleHelp.do('movebank', 'get', MovebankDao.get);
    for (const channel of ['set', 'update'] as const) {
      HandleHelp.do('movebank', channel, repeatLocally(MovebankApi[channel], MovebankDao[channel]));
    }
    HandleHelp.do('movebank', 'delete', repeatLocally(MovebankApi.delete, MovebankDao.delete));
    for (const channel of ['addDevices', 'removeDevices'] as const) {
      HandleHelp.do('movebank', channel, repeatLocally(MovebankApi[channel], MovebankDao[channel]));
    }
    HandleHelp.do('movebank', 'syncDevices', HandleHelp.toOnlineOnly(MovebankApi.syncDevices));
  }
}
