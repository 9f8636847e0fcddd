/*
 * Reads, creates, changes and deletes the project and attaches devices to it or detaches them. The
 * arguments of these calls travel in the query, not in a body.
 */
import type { EsriProjectDto } from '#common/records/account/forwarding';
import { send, sendDeletion, sendForOptional } from '../rest/send';

const getEsriProject = () => sendForOptional<EsriProjectDto>('get', '/web/esri');

/** The user's ArcGIS project. */
export const EsriApi = {
  get: getEsriProject,
  getEsriProject,
  addEsriProject: (url: string) => send<EsriProjectDto>('post', '/web/esri', { query: { url } }),
  changeEsriProjectUrl: (url: string) => send<EsriProjectDto>('put', '/web/esri/change-url', { query: { url } }),
  deleteEsriProject: () => sendDeletion('/web/esri'),
  addDeviceToEsriProject: (deviceId: number) =>
    send<EsriProjectDto>('put', '/web/esri/add-device', { query: { deviceId } }),
  // Unlike deleteEsriProject, this expects the project as its answer, so it uses send and not
  // sendDeletion.
  deleteDeviceFromEsriProject: (deviceId: number) =>
    send<EsriProjectDto>('delete', '/web/esri/delete-device', { query: { deviceId } }),
};
