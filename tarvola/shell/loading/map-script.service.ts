import { computed, inject, Injectable, signal } from '@angular/core';
import { noop } from 'rxjs';
import { environment } from '#web/core/environment/environment';
import { GoogleKeyService } from './google-key.service';

/** The region of a language tag; "de" alone counts as Germany. */
export function getRegion(language: string): string | undefined {
  try {
    const locale = new Intl.Locale(language);
    return locale.region ?? locale.maximize().region;
  } catch {
    return undefined;
  }
}

export function googleMapsUrl(host: string, key: string): string {
  const region = getRegion(navigator.language);
  return `${host}/maps/api/js?${new URLSearchParams({ key, loading: 'async', ...(region && { region }) })}`;
}

/** Gets the map key once and, where the deployment names a script host, loads the provider's script with it. */
@Injectable({ providedIn: 'root' })
export class MapScriptService {
  private readonly keyService = inject(GoogleKeyService);

  readonly key = signal<string | undefined>(undefined);
  readonly isMapLoaded = computed(() => this.key() !== undefined);

  /** After a failure the next call tries again. */
  load(): void {
    if (!environment.gmak || this.isMapLoaded()) return;
    this.keyService.getKey().subscribe({ next: (key) => this.loadGoogleMapsApi(key), error: noop });
  }

  private loadGoogleMapsApi(key: string): void {
    // Two requests may have been under way.
    if (this.isMapLoaded()) return;
    this.key.set(key);
    if (!environment.mapScriptHost) return;
    const src = googleMapsUrl(environment.mapScriptHost, key);
    document.head.append(Object.assign(document.createElement('script'), { src, async: true }));
  }
}
