import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { catchError, EMPTY, exhaustMap, filter, interval, startWith, take } from 'rxjs';
import { RoadService } from '#web/core/bridge/road.service';
import { runNow } from '#web/core/requests/run-now';
import { EndingService } from '#web/core/services/ending.service';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { DriverInstallerDialogComponent } from './driver-installer-dialog/driver-installer-dialog.component';

const pollingInterval = 5000;

/** Looks for missing drivers for as long as the calling component lives, and offers the first one, once. */
export function checkMissingDrivers(): void {
  const app = inject(RoadService).desktop?.app;
  const dialogService = inject(DialogService);
  const ending = inject(EndingService);
  if (!app) return;

  interval(pollingInterval)
    .pipe(
      startWith(0),
      exhaustMap(() => app.getMissingDrivers().pipe(catchError(() => EMPTY))),
      filter((drivers) => drivers.length > 0),
      take(1),
      takeUntilDestroyed(),
    )
    .subscribe(([driver]) =>
      dialogService.open(DriverInstallerDialogComponent, {
        data: driver,
        // The application restarts once the driver is installed.
        afterConfirm: () => ending.end('Install Driver', () => runNow(app.installDriver(driver))),
      }),
    );
}
