/*
 * Loads the connection for its motion folder and reloads it after the folder was changed. The
 * template gets path and access from one signal, so both come from the same answer. Changing the
 * folder and loading the motion sessions count as one loading state.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatProgressSpinnerModule } from '@angular/material/progress-spinner';
import { MatTooltipModule } from '@angular/material/tooltip';
import { delay, noop, type Observable, of, switchMap } from 'rxjs';
import type { DatabaseConnectionDto } from '#common/records/desktop';
import { RoadService } from '#web/core/bridge/road.service';
import { loadInto } from '#web/core/requests/load-into';
import { MotionFileService } from '#web/motion/files/motion-file.service';
import { MotionSessionService } from '#web/motion/sessions/motion-session.service';
import { NoAccessSignComponent } from '../no-access-sign.component';

const spinnerDelayMilliseconds = 1000;

/** Shows the motion files' folder and changes it. */
@Component({
  selector: 'desktop-motion-tab',
  imports: [MatButtonModule, MatIconModule, MatProgressSpinnerModule, MatTooltipModule, NoAccessSignComponent],
  templateUrl: './motion-tab.component.html',
  styles: ':host { padding: 16px 0 8px }',
  host: { class: 'stack' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MotionTabComponent {
  protected readonly app = inject(RoadService).shell.app;
  private readonly motionFiles = inject(MotionFileService);
  private readonly motionSessions = inject(MotionSessionService);
  private readonly connection = signal<DatabaseConnectionDto | undefined>(undefined);

  /**
   * Undefined until the first answer, which is not the same as false: access is then unknown, not
   * denied.
   */
  readonly motionBinAccess = computed(() => this.connection()?.motionBinAccess);
  protected readonly motionBinPath = computed(() => this.connection()?.motionBinPath);
  private readonly isChanging = signal(false);
  protected readonly isLoading = computed(() => this.isChanging() || this.motionSessions.isLoading());
  /**
   * `switchMap` drops the waiting `true` once loading ends. A load of 400 ms shows no spinner; one
   * of 1500 ms shows it for the last 500 ms.
   */
  protected readonly showSpinner = toSignal(
    toObservable(this.isLoading).pipe(
      switchMap((isLoading) => (isLoading ? of(true).pipe(delay(spinnerDelayMilliseconds)) : of(false))),
    ),
  );

  constructor() {
    this.load();
  }

  protected changePath(change: Observable<unknown>): void {
    // The file list depends on the folder as well, so it is fetched anew together with the path.
    const reload = () => {
      this.load();
      this.motionFiles.reload();
    };
    loadInto(change, reload, this.isChanging);
  }

  private load(): void {
    // A signal's `set` can be passed on its own, as it does not use `this`. After an error the
    // last known connection stays.
    this.app.getDatabaseConnection().subscribe({ next: this.connection.set, error: noop });
  }
}
