import { computed, inject, linkedSignal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { debounceTime, Subject } from 'rxjs';
import { MotionDataService } from '../data/motion-data.service';
import { type TimeSpan, toSpan, toWindow } from '../time/time-span';

const restMilliseconds = 600;

/** A chart's time window: it follows the user at once, and asks for finer samples when the user has come to rest. */
export class ZoomWindow {
  private readonly dataService = inject(MotionDataService);
  private readonly moves = new Subject<TimeSpan>();

  readonly bounds = computed(
    () => {
      const bounds = this.dataService.selectionBounds();
      return bounds && toSpan(bounds);
    },
    { equal: (first, second) => first?.start === second?.start && first?.end === second?.end },
  );

  readonly span = linkedSignal(() => {
    this.dataService.selectedIds();
    const zoom = this.dataService.currentZoom();
    return zoom && toSpan(zoom);
  });

  constructor() {
    this.moves.pipe(debounceTime(restMilliseconds), takeUntilDestroyed()).subscribe((span) => {
      // A new selection has dropped the window meanwhile.
      if (span === this.span()) this.dataService.zoom(toWindow(span));
    });
  }

  move(span: TimeSpan): void {
    if (!Number.isFinite(span.start + span.end)) {
      console.error('Error parsing zoom dates', span);
      return;
    }
    this.span.set(span);
    this.moves.next(span);
  }
}
