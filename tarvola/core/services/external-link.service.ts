import { inject, Injectable } from '@angular/core';
import type { Bridge } from '../bridge/bridge.types';
import { RoadService } from '../bridge/road.service';

/** Opens an address in the default browser of the device that the shell runs on; without a shell, in a new tab. */
export function openOutside(shell: Bridge | undefined, address: string): void {
  if (shell) shell.app.openUrlInDefaultBrowserTab(address);
  else window.open(address, '_blank', 'noopener');
}

@Injectable({ providedIn: 'root' })
export class ExternalLinkService {
  private readonly road = inject(RoadService);

  /** Opens an address in a new tab; from the desktop, in the computer's default browser. */
  openUrl(url: string): void {
    openOutside(this.road.desktop, url);
  }
}
