import { InjectionToken } from '@angular/core';
import { Subject } from 'rxjs';
import { environment } from '#web/core/environment/environment';

/** Address of a tile service that takes the place of the map provider's script. */
export const MAP_TILES_URL = new InjectionToken<string>('MAP_TILES_URL', { factory: () => environment.mapTilesUrl });

/** Resolved once the map provider's script has come. Each map that opens asks for it. */
export const MAP_SCRIPT = new InjectionToken('MAP_SCRIPT', {
  factory: () => ({ ...Promise.withResolvers<void>(), asked$: new Subject<void>() }),
});
