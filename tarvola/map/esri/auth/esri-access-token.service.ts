import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { EsriRestService } from '../esri-rest.service';
import { esriDateToMillis } from './esri-sign-in';

/** A token this close to its end could run out on the way to the service. */
const expiryMarginMs = 60_000;

/** Keeps the ArcGIS access token that the cloud hands out. */
@Injectable({ providedIn: 'root' })
export class EsriAccessTokenService {
  private readonly transport = inject(EsriRestService);
  private cached?: { accessToken: string; expiresAt: number };
  private pending?: Promise<string>;

  /** Empty when the cloud gave none. */
  async token(): Promise<string> {
    if (this.cached && this.cached.expiresAt - Date.now() > expiryMarginMs) return this.cached.accessToken;
    this.pending ??= this.fetchToken().finally(() => (this.pending = undefined));
    return this.pending;
  }

  set(accessToken?: string, expiresAt = 0): void {
    this.cached = accessToken ? { accessToken, expiresAt } : undefined;
  }

  invalidate(): void {
    this.cached = undefined;
  }

  private async fetchToken(): Promise<string> {
    const answer = await firstValueFrom(this.transport.getAccessToken());
    this.cached = { accessToken: answer.accessToken ?? '', expiresAt: esriDateToMillis(answer.expiresAt) ?? 0 };
    return this.cached.accessToken;
  }
}
