import { DestroyRef, Directive, ElementRef, inject } from '@angular/core';
import { MapCoversService } from './map-covers.service';

/** Marks an element that lies over a map. */
@Directive({ selector: '[bmMapCover]' })
export class MapCoverDirective {
  constructor() {
    inject(MapCoversService).add(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement, inject(DestroyRef));
  }
}
