import { inject, Injectable } from '@angular/core';
import { RoadService } from '../bridge/road.service';
import { environment } from '../environment/environment';

/** Opens the maker's help pages outside the application. */
@Injectable({ providedIn: 'root' })
export class HelpService {
  private readonly road = inject(RoadService);

  open(path: string): void {
    const address = environment.helpUrl + path;
    if (this.road.bridge) this.road.bridge.app.openUrlInDefaultBrowserTab(address);
    else window.open(address, '_blank', 'noopener');
  }

  openUserRoles(): void {
    this.open('/permissions/');
  }
}
