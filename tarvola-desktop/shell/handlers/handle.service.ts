/*
 * Binds the channels of the desktop API to the code that answers them. Channel lists come from
 * `tarvolaApi.Invoke`, and `HandleHelp` ties them to services or DAOs, either one channel to one
 * class or a whole group to a list of classes. Groups that need more than a plain forward have a
 * handle class of their own, whose `set` is called from here. A new handle class needs its call
 * here as well, as nothing in this code looks for such classes by itself.
 */
import { tarvolaApi } from '#common/channel/schema';
import { MapPositionDao } from '#desktop/database/dao/map-position.dao';
import { ParameterDao } from '#desktop/database/dao/parameter.dao';
import { WorkNoticeDao } from '#desktop/database/dao/work-notice.dao';
import { DeadReckoningDao } from '#desktop/motion/dead-reckoning/dead-reckoning.dao';
import { SyncService } from '#desktop/sync/sync.service';
import { AppService } from '../app/app.service';
import { MiscService } from '../app/misc.service';
import { AuthService } from '../auth/auth.service';
import { DataService } from '../data/data.service';
import { DriverService } from '../drivers/driver.service';
import { EventHandle } from './event.handle';
import { HandleHelp } from './handle.help';
import { DeploymentHandle } from './offline-first/deployment.handle';
import { ItemHandle } from './offline-first/item.handle';
import { ShareHandle } from './offline-first/share.handle';
import { UserHandle } from './offline-first/user.handle';
import { ApiKeysHandle } from './online-only/api-keys.handle';
import { CommandHandle } from './online-only/command.handle';
import { EsriHandle } from './online-only/esri.handle';
import { EsriIdentityHandle } from './online-only/esri-identity.handle';
import { MotionHandle } from './online-only/motion.handle';
import { MovebankHandle } from './online-only/movebank.handle';
import { NotificationHandle } from './online-only/notification.handle';
import { StoredFilterHandle } from './online-only/stored-filter.handle';

/** Says which class serves which channel. */
export class HandleService {
  /** Runs once per process. */
  static set(): void {
    HandleHelp.handleShared();
    HandleHelp.directFirst('auth', tarvolaApi.Invoke.auth(), [AuthService]);
    // One group whose channels are spread over several classes, so the list goes in as a whole
    // instead of channel by channel.
    HandleHelp.directFirst('app', tarvolaApi.Invoke.app(), [
      AppService,
      DataService,
      MiscService,
      SyncService,
      DriverService,
      WorkNoticeDao,
    ]);
    HandleHelp.direct('getPositions', DeadReckoningDao, 'deadReckoning');
    EventHandle.set();
    // The list comes from the schema: a parameter channel added there is bound to the DAO without
    // a change here.
    tarvolaApi.Invoke.parameter().forEach((channel) => HandleHelp.direct(channel, ParameterDao, 'parameter'));
    tarvolaApi.Invoke.mapPosition().forEach((channel) => HandleHelp.direct(channel, MapPositionDao, 'mapPosition'));
    DeploymentHandle.set();
    MovebankHandle.set();
    EsriHandle.set();
    EsriIdentityHandle.set();
    NotificationHandle.set();
    ShareHandle.set();
    StoredFilterHandle.set();
    UserHandle.set();
    ItemHandle.set();
    CommandHandle.set();
    ApiKeysHandle.set();
    MotionHandle.set();
  }
}
