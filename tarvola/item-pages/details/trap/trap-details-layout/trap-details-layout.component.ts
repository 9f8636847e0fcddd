/*
 * Supplies the tiles of a trap's detail view from a single input, the trap id. The id drives two
 * reads: one brings the trap itself into the cache, the other asks the event service for the
 * trap's last event. Both are repeated when the event version moves on.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input } from '@angular/core';
import { DeviceDataService } from '#web/items/catalogue/device-data.service';
import { PositionService } from '#web/items/positions/position.service';
import { EventService } from '#web/items/events/event.service';
import { isAtLeastDataManager } from '#web/items/shares/role-tests';
import { UsersDetailsComponent } from '#web/items/widgets/users-details/users-details.component';
import { CardComponent } from '#web/shared/components/card/card.component';
import { CollarSpecsComponent } from '#web/shared/components/device-specs/collar-specs/collar-specs.component';
import { DeviceNotificationsComponent } from '../../device-notifications/device-notifications.component';
import { injectShownDevice } from '../../shown-item';
import { injectTileColumns } from '../../tile-columns';
import { TrapDetailsTopBarComponent } from '../trap-details-top-bar/trap-details-top-bar.component';
import { TrapDetailsComponent } from '../trap-details/trap-details.component';
import { TrapStatusComponent } from '../trap-status/trap-status.component';

@Component({
  selector: 'quillmark-trap-details-layout',
  imports: [
    CardComponent,
    CollarSpecsComponent,
    DeviceNotificationsComponent,
    TrapDetailsComponent,
    TrapDetailsTopBarComponent,
    TrapStatusComponent,
    UsersDetailsComponent,
  ],
  templateUrl: './trap-details-layout.component.html',
  styleUrl: './trap-details-layout.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TrapDetailsLayoutComponent {
  readonly trapId = input.required<number>();

  private readonly eventService = inject(EventService);

  /**
   * Takes the input signal itself, so the input has to be declared above it. The id is read only
   * later, in an effect or a computed, when the required input has been set.
   */
  protected readonly trap = injectShownDevice('trap', this.trapId);
  protected readonly numberOfCols = injectTileColumns();
  protected readonly deviceTypes = inject(DeviceDataService).deviceTypes;
  protected readonly lastTrapEvent = this.eventService.lastTrapEvent.value;
  /**
   * While the trap is not cached, the role test is given undefined.
   */
  protected readonly isAtLeastDataManager = computed(() => isAtLeastDataManager(this.trap()?.role));

  constructor() {
    const { eventVersion } = inject(PositionService);
    effect(() => {
      // Read only for its dependency: newly arrived events then set the parameters again although
      // the trap id is the same.
      eventVersion();
      this.eventService.lastTrapEventParams.set({ trapId: this.trapId() });
    });
  }
}
