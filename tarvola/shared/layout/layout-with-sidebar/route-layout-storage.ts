import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';

type LayoutSetting = 'sidebar-width-percent' | 'left-panel-collapsed' | 'right-panel-collapsed';

/** Remembers layout settings for the current route. They belong to the screen, so they carry no user prefix. */
@Injectable({ providedIn: 'root' })
export class RouteLayoutStorage {
  private readonly router = inject(Router);

  get(setting: LayoutSetting): string | null {
    return this.router.url ? localStorage.getItem(this.key(setting)) : null;
  }

  set(setting: LayoutSetting, value: number | boolean): void {
    if (this.router.url) {
      localStorage.setItem(this.key(setting), String(value));
    }
  }

  private key(setting: LayoutSetting): string {
    const route = this.router.url
      .replace(/[?#].*/, '')
      .replace(/^\/+|\/+$/g, '')
      .replaceAll('/', '-');
    return `${route || 'root'}-${setting}`;
  }
}
