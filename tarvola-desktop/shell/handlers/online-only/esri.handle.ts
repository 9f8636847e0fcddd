/*
 * Reads the Esri project from the local copy, and sends each change to the cloud before that copy
 * follows.
 */
import { EsriDao } from '#desktop/database/dao/esri.dao';
import { EsriApi } from '#desktop/sync/clients/esri.api';
import { HandleHelp } from '../handle.help';
import { repeatLocally, storeAnswer } from './local-copy';

export class EsriHandle {
  static set(): void {
    HandleHelp.do('esri', 'getEsriProject', EsriDao.get);
    for (const channel of ['changeEsriProjectUrl', 'addEsriProject'] as const) {
      HandleHelp.do('esri', channel, storeAnswer(EsriApi[channel], EsriDao.set));
    }
    // Deleting passes the page's own arguments to `EsriDao`; the other changes store the project
    // that the cloud answers with.
    HandleHelp.do('esri', 'deleteEsriProject', repeatLocally(EsriApi.deleteEsriProject, EsriDao.delete));
    for (const channel of ['addDeviceToEsriProject', 'deleteDeviceFromEsriProject'] as const) {
      HandleHelp.do('esri', channel, storeAnswer(EsriApi[channel], EsriDao.set));
    }
  }
}
