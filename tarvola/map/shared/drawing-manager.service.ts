/*
 * Holds one optional mode in a signal that others can read but change only through the setter; a
 * new mode replaces the old one.
 */
import { Injectable, signal } from '@angular/core';

export type DrawingMode = 'virtual-fence' | 'distance-measurement';

/** Knows which drawing tool owns the map's clicks. */
@Injectable({ providedIn: 'root' })
export class DrawingManagerService {
  private readonly mode = signal<DrawingMode | undefined>(undefined);

  readonly activeDrawingMode = this.mode.asReadonly();

  setActiveDrawingMode(mode: DrawingMode | undefined): void {
    this.mode.set(mode);
  }
}
