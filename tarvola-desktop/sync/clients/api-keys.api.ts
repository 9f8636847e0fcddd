import type { ApiKeyCreationRequestDto, ApiKeyDto, CreatedApiKeyDto } from '#common/records/account/api-key';
import { createOnce } from './create-once';
import { pathPart, sendDeletion, sendForList, sendForMade } from '../rest/send';

const getAllApiKeys = () => sendForList<ApiKeyDto>('get', '/user/api-keys');
const revokeApiKey = (id: string) => sendDeletion(`/user/api-keys/${pathPart(id)}`);

export const ApiKeysApi = {
  getAllApiKeys,
  createApiKey: (request: ApiKeyCreationRequestDto) =>
    createOnce(
      request,
      getAllApiKeys,
      // The text of a key stands only in the answer. A key whose answer was lost gives way to another one.
      async (joined) => {
        const lost = joined.find(({ label }) => label === request.label);
        if (lost) await revokeApiKey(lost.id);
        return undefined;
      },
      (findMade) => sendForMade<CreatedApiKeyDto>('/user/api-keys', { body: request, findMade }),
    ),
  revokeApiKey,
};
