import { NotificationDao } from '#desktop/database/dao/notification.dao';
import { NotificationApi } from '#desktop/sync/clients/notification.api';
import { HandleHelp } from '../handle.help';
import { repeatLocally, storeAnswer } from './local-copy';

export class NotificationHandle {
  static set(): void {
    HandleHelp.do('notification', 'getDevicesRules', NotificationDao.getDevicesRules);
    HandleHelp.do('notification', 'addAddress', storeAnswer(NotificationApi.addAddress, NotificationDao.addAddress));
    HandleHelp.do('notification', 'addRule', storeAnswer(NotificationApi.addRule, NotificationDao.addRule));
    HandleHelp.do('notification', 'deleteRule', repeatLocally(NotificationApi.deleteRule, NotificationDao.deleteRule));
    HandleHelp.do(
      'notification',
      'deleteRules',
      repeatLocally(NotificationApi.deleteRules, NotificationDao.deleteRules),
    );
  }
}
