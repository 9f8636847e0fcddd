import { inject, Injectable } from '@angular/core';
import { environment } from '#web/core/environment/environment';
import { MAP_SCRIPT, MAP_TILES_URL } from '#web/map/library/map-source';
import { GoogleKeyService } from './google-key.service';

declare global {
  /** Set by the map provider's script. */
  var google: { maps?: { Map?: unknown } } | undefined;
}

const checkInterval = 200;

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

/** Loads the map provider's script, unless the deployment has map tiles of its own. */
@Injectable({ providedIn: 'root' })
export class MapScriptService {
  private readonly keyService = inject(GoogleKeyService);
  private readonly arrival = inject(MAP_SCRIPT);
  private readonly isNeeded = environment.gmak && !inject(MAP_TILES_URL) && environment.mapScriptHost !== '';
  /** Or on its way. */
  private isMapLoaded = false;

  constructor() {
    this.arrival.asked$.subscribe(() => this.load());
  }

  /** After a failure the next call tries again, as does the next map that opens. */
  load(): void {
    if (!this.isNeeded || this.isMapLoaded) return;
    this.isMapLoaded = true;
    this.keyService.getKey().subscribe({
      next: (key) => this.loadGoogleMapsApi(key),
      error: () => (this.isMapLoaded = false),
    });
  }

  private loadGoogleMapsApi(key: string): void {
    const script = document.createElement('script');
    script.src = googleMapsUrl(environment.mapScriptHost, key);
    script.async = true;
    // It fetches the greater part by itself, after its load event.
    const waiting = setInterval(() => {
      if (!globalThis.google?.maps?.Map) return;
      clearInterval(waiting);
      this.arrival.resolve();
    }, checkInterval);
    script.onerror = () => {
      clearInterval(waiting);
      script.remove();
      this.isMapLoaded = false;
    };
    document.head.append(script);
  }
}
