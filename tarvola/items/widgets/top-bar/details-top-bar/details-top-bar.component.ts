/*
 * Gathers what is shown about a connected device: facts from the stored collar, and a clock that
 * runs on from the device's own time. The connection record and the stored collar or trap are
 * separate inputs, so either may be missing while the other is there. Reloading, firmware updates
 * and closing are requests to the parent through outputs. Each new connection record replaces the
 * running clock with a fresh one.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatProgressSpinnerModule } from '@angular/material/progress-spinner';
import { MatTooltipModule } from '@angular/material/tooltip';
import { map, of, switchMap, timer } from 'rxjs';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { PositionDto } from '#common/records/events/position';
import { UtilService } from '#web/core/services/util.service';
import { toDateTime } from '#web/shared/dates/date-time';
import { Translator } from '#web/shared/format/translator';
import { DetailsTopBarItemComponent } from '../details-top-bar-item/details-top-bar-item.component';
import { OpenDetailsButtonComponent } from '../open-details-button/open-details-button.component';
import { distanceFact, mortalityFact, positionFact } from '../top-bar-fact';
import { TopBarStripComponent } from '../top-bar-strip/top-bar-strip.component';
import { TopBarTitleComponent } from '../top-bar-title/top-bar-title.component';

/** A collar or trap as the device storage lists it. */
interface StoredDevice {
  /**
   * A subset of the record, so that a collar and a trap fit the same shape.
   */
  idDevice: number;
  name?: string;
  lastPosition?: Partial<PositionDto>;
  distanceLastPosition?: number;
}

/**
 * In milliseconds, as both Date and the rxjs timer count.
 */
const second = 1000;

/** The top bar of a locally connected device. */
@Component({
  selector: 'quillmark-details-top-bar',
  imports: [
    DetailsTopBarItemComponent,
    MatButtonModule,
    MatIconModule,
    MatProgressSpinnerModule,
    MatTooltipModule,
    OpenDetailsButtonComponent,
    TopBarStripComponent,
    TopBarTitleComponent,
  ],
  templateUrl: './details-top-bar.component.html',
  styleUrl: './details-top-bar.component.scss',
  host: { style: 'display: block' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DetailsTopBarComponent {
  readonly connectedDevice = input<DeviceConnection | null>();
  readonly collar = input<StoredDevice>();
  readonly trap = input<StoredDevice>();
  readonly isReloading = input(false, { transform: booleanAttribute });
  /** Why the device can be neither reloaded nor updated now. */
  readonly objection = input<string>();
  readonly isSmall = input(false, { transform: booleanAttribute });
  readonly showClose = input(false, { transform: booleanAttribute });
  readonly isFirmwareUpdateAvailable = input(false, { transform: booleanAttribute });

  readonly reloadConnectedDevice = output<DeviceConnection>();
  readonly firmwareUpdate = output();
  readonly closeSidebar = output();

  protected readonly utilService = inject(UtilService);
  protected readonly version = Translator.version;

  /**
   * Without a collar the fields are undefined, and the fact helpers are still called, so the list
   * has three entries at all times.
   */
  protected readonly collarFacts = computed(() => {
    const { lastPosition, distanceLastPosition } = this.collar() ?? {};
    return [
      positionFact(lastPosition),
      distanceFact(distanceLastPosition),
      mortalityFact(lastPosition?.mortalityStatus),
    ];
  });

  /** Restarts with every record. It goes by the computer's clock, as timers slow down in a hidden window. */
  protected readonly deviceClock = toSignal(
    toObservable(this.connectedDevice).pipe(
      switchMap((device) => {
        // An empty text replaces the old clock when the device goes or reports no time. switchMap
        // has by then unsubscribed the former timer, so no stale tick can follow.
        if (!device?.deviceTime) return of('');
        // How far the shown time runs ahead of the computer's clock. With deviceTime 12:00:10 and
        // time 12:00:00 it is 10 s plus the added second, 11 s, so at 12:00:05 the clock shows
        // 12:00:16. Without a record time the present moment is the reference.
        const lead = Date.parse(device.deviceTime) - (device.time ? Date.parse(device.time) : Date.now()) + second;
        // The first tick comes at once, then one each second. Each reads Date.now() afresh, so a
        // late tick shows the right time instead of falling behind.
        return timer(0, second).pipe(map(() => toDateTime(Date.now() + lead, 'utc').toFormat('yyyy-MM-dd HH:mm:ss')));
      }),
    ),
  );
}
