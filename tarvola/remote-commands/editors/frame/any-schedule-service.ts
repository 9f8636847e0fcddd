import { effect, untracked } from '@angular/core';
import type { Observable } from 'rxjs';
import type { CameraScheduleService } from '../../schedules/services/camera-schedule.service';
import type { ScheduleService } from '../../schedules/services/schedule.service';

export type AnyScheduleService = ScheduleService | CameraScheduleService;

/** For an editor's constructor: checks each new rule map at once, for as long as the editor is on the screen. */
export function validateWhileShown(service: () => AnyScheduleService): void {
  effect((onCleanup) => {
    const shown = service();
    const rules$: Observable<unknown> = shown.rules$;
    const subscription = untracked(() => rules$.subscribe(() => shown.checkValidity()));
    onCleanup(() => subscription.unsubscribe());
  });
}
