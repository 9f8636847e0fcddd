/*
 * Gathers small, independent requests: the map key, issue reports, animal species, logs and shared
 * motion files. None of them passes a search for an earlier attempt.
 */
import type { MapKeyDto } from '#common/records/account/map-identity';
import type { AnimalSpeciesDto } from '#common/records/items/animal';
import type { DownloadUrlDto, SharedMotionFileDto } from '#common/records/motion/motion-file';
import { Lib } from '#desktop/support/lib';
import type { ApiFile } from '../rest/api-request';
import { pathPart, send, sendForList, sendForOptional, sendForText } from '../rest/send';

const sharedFiles = '/web/devices/collars/shared-motion-files';

export const MiscApi = {
  gmak: () => send<MapKeyDto>('get', '/web/gmak'),
  // The texts go into the query, together with the application's description, and the files are
  // sent beside them without a body.
  reportIssue: (subject: string, description: string, files: ApiFile[]) =>
    sendForText('post', '/user/report-issue', {
      files,
      query: { subject, description, applicationDescription: Lib.applicationDescription },
    }),
  getAnimalSpecies: () => sendForList<AnimalSpeciesDto>('get', '/device-storage/animal-species-customers'),
  addJsonLog: (log: { applicationDescription: string; logDescription: string; logData: object }) =>
    sendForOptional('post', '/user/json-logs', { body: log }),
  getSharedMotionFiles: () => sendForList<SharedMotionFileDto>('get', sharedFiles),
  // The name becomes one part of the path, so it goes through pathPart first. The answer tells
  // where to download the file and is not the file itself.
  getSharedMotionFileDownloadUrl: (fileName: string) =>
    send<DownloadUrlDto>('get', `${sharedFiles}/${pathPart(fileName)}/download-url`),
};
