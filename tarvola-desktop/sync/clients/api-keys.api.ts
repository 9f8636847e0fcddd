import type { ApiKeyCreationRequestDto, ApiKeyDto, CreatedApiKeyDto } from '#common/records/account/api-key';
import { send, sendForOptional } from './send';

export const ApiKeysApi = {
  getAllApiKeys: () => send<ApiKeyDto[]>('get', '/user/api-keys'),
  createApiKey: (request: ApiKeyCreationRequestDto) =>
    send<CreatedApiKeyDto>('post', '/user/api-keys', { body: request }),
  revokeApiKey: (id: number) => sendForOptional('delete', `/user/api-keys/${id}`),
};
