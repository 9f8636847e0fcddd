import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { EsriRestService } from '../esri-rest.service';
import { esriDateToMillis } from './esri-sign-in';

/** A token this close to its end could run out on the way to the service. */
const expiryMarginMs = 60_000;

interface KeptToken {
  accessToken: string;
  expiresAt: number;
  /** The request for the next one, which all who ask meanwhile share. */
  pending?: Promise<string>;
}

/** Keeps the ArcGIS access token that the cloud hands out. */
@Injectable({ providedIn: 'root' })
export class EsriAccessTokenService {
  private readonly transport = inject(EsriRestService);
  /** Replaced whole by whatever ends it, so that a late answer reaches only those who have asked for it. */
  private kept: KeptToken = { accessToken: '', expiresAt: 0 };

  /** Empty when the cloud gave none. */
  async token(): Promise<string> {
    const { kept } = this;
    if (kept.expiresAt - Date.now() > expiryMarginMs) return kept.accessToken;
    kept.pending ??= this.renew(kept).finally(() => (kept.pending = undefined));
    return kept.pending;
  }

  set(accessToken = '', expiresAt = 0): void {
    this.kept = { accessToken, expiresAt: accessToken ? expiresAt : 0 };
  }

  invalidate(): void {
    this.set();
  }

  private async renew(kept: KeptToken): Promise<string> {
    const answer = await firstValueFrom(this.transport.getAccessToken());
    kept.accessToken = answer.accessToken ?? '';
    kept.expiresAt = esriDateToMillis(answer.expiresAt) ?? 0;
    return kept.accessToken;
  }
}
