import { computed, inject, Injectable, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { EMPTY } from 'rxjs';
import { isDeviceOrbethCedarGlobalstar } from '../model/device-constraint-context';
import { ScheduleServices } from '../schedules/schedule-services';
import { RemoteCommandProviderService } from './remote-command-provider';

/** The remote command that is being edited, and what the selected collars allow in it. */
@Injectable({ providedIn: 'root' })
export class RemoteCommandsService {
  private readonly provider = inject(RemoteCommandProviderService, { optional: true });
  private readonly schedules = inject(ScheduleServices);

  /** Switches the limits of collars without the short header off. */
  readonly ignoreShortHeaderMessage = signal(false);

  readonly availableDeviceFeatures = toSignal(this.provider?.availableDeviceFeatures$ ?? EMPTY);
  readonly selectedCollars = toSignal(this.provider?.selectedCollars$ ?? EMPTY);

  /** The records lag behind the selection, so those of collars that have left it are dropped. */
  private readonly selectedRecords = computed(() =>
    (this.selectedCollars() ?? []).filter(({ id }) => this.provider?.selectedCollarIds()?.includes(id)),
  );

  readonly collarsWithNoShortHeaderFormat = computed(() =>
    (this.availableDeviceFeatures() ?? [])
      .filter(({ features }) => !features.includes('SHORT_HEADER_MESSAGE_FORMAT'))
      .map(({ idDevice }) => idDevice),
  );
  readonly hasNotShortHeaderFormat = computed(() => this.collarsWithNoShortHeaderFormat().length > 0);
  readonly isOrbethCedarGlobalstar = computed(() =>
    this.selectedRecords().some(({ comType, deviceTypeCustomerName, name }) =>
      isDeviceOrbethCedarGlobalstar({ comType, deviceTypeCustomerName: deviceTypeCustomerName ?? name }),
    ),
  );

  readonly numberOfFilledSchedules = computed(() => this.schedules.filledServices().length);
  readonly isScheduleFilled = computed(() => this.numberOfFilledSchedules() > 0);

  /** A collar without the short header takes one schedule in a command. */
  readonly isMaxSchedulesReached = computed(
    () => !this.ignoreShortHeaderMessage() && this.hasNotShortHeaderFormat() && this.isScheduleFilled(),
  );
}
