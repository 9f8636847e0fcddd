import { inject, Injectable } from '@angular/core';
import { RoadService } from '../bridge/road.service';

@Injectable({ providedIn: 'root' })
export class ExternalLinkService {
  private readonly road = inject(RoadService);

  /** Opens an address in a new tab; from the desktop, in the computer's default browser. */
  openUrl(url: string): void {
    if (this.road.desktop) this.road.desktop.app.openUrlInDefaultBrowserTab(url);
    else window.open(url, '_blank', 'noopener');
  }
}
