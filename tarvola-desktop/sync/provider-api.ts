/*
 * Gathers the REST clients into one object, so that a caller reaches the cloud without importing
 * them. Most entries are the client objects themselves. Command uploads, single event uploads and
 * cancelling are wrapped instead, because they need a failure handler, a lookup or a narrower view
 * of the service behind them.
 */
import type { EventType } from '#common/records/enumerations/event';
import type { OfflineCommandDto } from '#common/records/schedules/command';
import { EVENT_CLASSES } from '#desktop/database/entities/events/event-kinds';
import { CatchUtil } from '#desktop/support/catch.util';
import { CommandApi } from './clients/command.api';
import { DeploymentApi } from './clients/deployment.api';
import { EsriApi } from './clients/esri.api';
import { EventApi } from './clients/event.api';
import { MiscApi } from './clients/misc.api';
import { MovebankApi } from './clients/movebank.api';
import { ParameterApi } from './clients/parameter.api';
import { ShareApi } from './clients/share.api';
import { StoredFilterApi } from './clients/stored-filter.api';
import { UserItemApi } from './clients/user-item.api';
import { UserApi } from './clients/user.api';
import { WebItemApi } from './clients/web-item.api';
import { EventUploadSync } from './events/event-upload.sync';
import { ApiService } from './rest/api.service';

/** The cloud clients that the shell's provider hands to the libraries as `Lib.provider.api`. */
export const providerApi = {
  Command: {
    /** Yields nothing, and takes the shell offline, when the cloud is out of reach. */
    upload: (command: OfflineCommandDto) => CommandApi.upload(command).catch(CatchUtil.offline()),
  },
  Deployment: DeploymentApi,
  Esri: EsriApi,
  Event: EventApi,
  EventUpload: {
    // The caller names a kind of event by its enum value, and the entity class that the upload
    // works with is looked up here.
    doSingle: (type: EventType, collarId: number) => EventUploadSync.doSingle(EVENT_CLASSES[type], collarId),
  },
  Misc: MiscApi,
  Movebank: MovebankApi,
  Parameter: ParameterApi,
  Share: ShareApi,
  StoredFilter: StoredFilterApi,
  User: UserApi,
  UserItem: UserItemApi,
  WebItem: WebItemApi,
  // Reaches requests already running, except those sent with `cancel: false`. Requests begun
  // afterwards take a fresh signal and are not affected.
  cancel: () => ApiService.cancel(),
};
