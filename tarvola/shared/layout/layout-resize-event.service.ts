import { Injectable } from '@angular/core';
import { Subject } from 'rxjs';

/** Announces that the page's areas have their new sizes, so that maps can redraw. */
@Injectable({ providedIn: 'root' })
export class LayoutResizeEventService {
  readonly resizeEndedEvent$ = new Subject<void>();
}
