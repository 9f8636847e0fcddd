import type { ApiKeyCreationRequestDto, ApiKeyDto, CreatedApiKeyDto } from '#common/records/account/api-key';
import { findNewIn } from './find-new';
import { send, sendForList, sendForOptional } from './send';

const getAllApiKeys = () => sendForList<ApiKeyDto>('get', '/user/api-keys');
const revokeApiKey = (id: number) => sendForOptional('delete', `/user/api-keys/${id}`);

export const ApiKeysApi = {
  getAllApiKeys,
  createApiKey: async (request: ApiKeyCreationRequestDto) => {
    const findLost = await findNewIn(getAllApiKeys, ({ label }) => label === request.label);
    // The text of a key stands only in the answer. A key whose answer was lost gives way to another one.
    const revokeLost = async () => {
      const lost = await findLost();
      if (lost) await revokeApiKey(lost.id);
    };
    return send<CreatedApiKeyDto>('post', '/user/api-keys', { body: request, findMade: revokeLost });
  },
  revokeApiKey,
};
