/*
 * Joins a path to the configured help address and opens the result through `openOutside`, handing
 * it whichever bridge the road has.
 */
import { inject, Injectable } from '@angular/core';
import { RoadService } from '../bridge/road.service';
import { environment } from '../environment/environment';
import { openOutside } from './external-link.service';

/** Opens the maker's help pages outside the application. */
@Injectable({ providedIn: 'root' })
export class HelpService {
  private readonly road = inject(RoadService);

  /**
   * `path` is appended as it stands, so a caller brings the leading slash along, as
   * `openUserRoles` does.
   */
  open(path: string): void {
    openOutside(this.road.bridge, environment.helpUrl + path);
  }

  openUserRoles(): void {
    this.open('/permissions/');
  }
}
