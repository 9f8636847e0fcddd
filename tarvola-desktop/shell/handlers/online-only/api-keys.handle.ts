/*
 * Hands the `apiKeys` channels listed by the schema to `ApiKeysApi`, storing nothing locally.
 */
import { tarvolaApi } from '#common/channel/schema';
import { ApiKeysApi } from '#desktop/sync/clients/api-keys.api';
import { HandleHelp } from '../handle.help';

export class ApiKeysHandle {
  static set(): void {
    HandleHelp.cloudOnly('apiKeys', tarvolaApi.Invoke.apiKeys(), ApiKeysApi);
  }
}
