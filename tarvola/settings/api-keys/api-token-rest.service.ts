/*
 * Sends the API key requests over the desktop bridge where it offers them and through the HTTP
 * client otherwise. Callers get an observable either way and need not know which was used.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { ApiKeyCreationRequestDto, ApiKeyDto, CreatedApiKeyDto } from '#common/records/account/api-key';
import { RoadService } from '#web/core/bridge/road.service';
import * as userApi from '#web/rest/user/user-api';

@Injectable({ providedIn: 'root' })
export class ApiTokenRestService {
  private readonly road = inject(RoadService);
  private readonly client = inject(userApi.APIKeys);

  /**
   * A getter and not a field, so the choice is made anew for each request and follows a bridge
   * that changes later.
   */
  private get apiKeys() {
    return this.road.bridge?.apiKeys ?? this.client;
  }

  getAll(): Observable<ApiKeyDto[]> {
    return this.apiKeys.getAllApiKeys();
  }

  create(request: ApiKeyCreationRequestDto): Observable<CreatedApiKeyDto> {
    return this.apiKeys.createApiKey(request);
  }

  revoke(id: string): Observable<unknown> {
    return this.apiKeys.revokeApiKey(id);
  }
}
