import { cataloguePathWords, type CatalogueDtoByTarget, type CatalogueTarget } from './path-words';
import { send, sendForText } from './send';

/** The device catalogue. */
export const ParameterApi = {
  get: <Target extends CatalogueTarget>(target: Target) =>
    send<CatalogueDtoByTarget[Target][]>('get', `/device-storage/${cataloguePathWords[target]}`),
  getParameterVersion: () => sendForText('get', '/device-storage/parameter-list-version'),
  getFirmwareBinary: (firmwareVersionId: string) =>
    send<Buffer>('get', `/device-storage/firmware-versions/${firmwareVersionId}/customer/download-binary`, {
      responseType: 'stream',
    }),
};
