import { Injectable, signal } from '@angular/core';

/** Tells detail views whether the page's sidebar is open and how wide it is, so they can choose their columns. */
@Injectable({ providedIn: 'root' })
export class SideBarService {
  readonly isOn = signal(false);
  /** In pixels. */
  readonly width = signal(0);
}
