import { inject, Injectable } from '@angular/core';
import { MatIconRegistry } from '@angular/material/icon';
import { DomSanitizer } from '@angular/platform-browser';
import { environment } from '#web/core/environment/environment';

export const iconNames = [
  'circle-notch',
  'satellite',
  'skull',
  'object-group',
  'object-multi-group',
  'bluetooth',
  'bluetooth-disabled',
  'checkbox-custom',
  'cross',
  'warn',
  'radiofrequency',
  'radiofrequency-off',
  'remote-stick',
  'database',
  'bigtop',
  'signal-disconnected',
  'android-wifi',
  'android-wifi-bar',
  'android-wifi-bar-off',
  'action_key',
];

/** Makes the application's own icons known to `<mat-icon svgIcon>`. */
@Injectable({ providedIn: 'root' })
export class IconService {
  private readonly registry = inject(MatIconRegistry);
  private readonly sanitizer = inject(DomSanitizer);

  register(): void {
    for (const name of iconNames) {
      // A full address, so that the backend host is not put in front of it.
      const address = new URL(`${environment.baseRef}assets/icons/${name}.svg`, document.baseURI);
      this.registry.addSvgIcon(name, this.sanitizer.bypassSecurityTrustResourceUrl(address.href));
    }
  }
}
