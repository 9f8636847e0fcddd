/*
 * Supplies the template of a collar's detail view with everything it reads. The collar itself
 * comes from the base class, while its last position and event details come from shared services.
 * Those services learn their subject through parameter signals, which the effect in the
 * constructor writes, and their results are read back through the fields below. No method here
 * therefore loads a position or an event itself. Drop-offs take another path: they are looked up
 * by id in the entity cache, first to test for one and then to open its dialog.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, linkedSignal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTabsModule } from '@angular/material/tabs';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { CollarDto } from '#common/records/items/device';
import { DeviceDataService } from '#web/items/catalogue/device-data.service';
import { EventService, type ItemParams } from '#web/items/events/event.service';
import { ItemService } from '#web/items/item/item.service';
import { PositionService } from '#web/items/positions/position.service';
import { UserService } from '#web/items/user/user.service';
import { CollarDetailsComponent } from '#web/items/widgets/collar-details/collar-details.component';
import { EventsStatusComponent } from '#web/items/widgets/events-status/events-status.component';
import { UsersDetailsComponent } from '#web/items/widgets/users-details/users-details.component';
import { ParametersIdentifierService } from '#web/remote-commands/command/parameters-identifier.service';
import { CardComponent } from '#web/shared/components/card/card.component';
import { CollarSpecsComponent } from '#web/shared/components/device-specs/collar-specs/collar-specs.component';
import { hasTelemetry } from '#web/shared/devices/has-telemetry';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { DeviceNotificationsComponent } from '../../device-notifications/device-notifications.component';
import { DropoffStringComponent } from '../../drop-off-string/drop-off-string.component';
import { ItemDeploymentsComponent } from '../../item-deployments/item-deployments.component';
import { DetailsMapComponent } from '../../map/details-map/details-map.component';
import { injectTileColumns } from '../../tile-columns';
import { CollarDetailsTopBarComponent } from '../collar-details-top-bar/collar-details-top-bar.component';
import { CollarEventsComponent } from '../collar-events/collar-events.component';
import { CollarLayout } from '../collar-layout';
import { CollarTelemetryComponent } from '../collar-telemetry/collar-telemetry.component';

@Component({
  selector: 'quillmark-collar-details-layout',
  imports: [
    CardComponent,
    CollarDetailsComponent,
    CollarDetailsTopBarComponent,
    CollarEventsComponent,
    CollarSpecsComponent,
    CollarTelemetryComponent,
    DetailsMapComponent,
    DeviceNotificationsComponent,
    EventsStatusComponent,
    ItemDeploymentsComponent,
    MatButtonModule,
    MatIconModule,
    MatTabsModule,
    MatTooltipModule,
    UsersDetailsComponent,
  ],
  templateUrl: './collar-details-layout.component.html',
  styleUrl: './collar-details-layout.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CollarDetailsLayoutComponent extends CollarLayout {
  private readonly itemService = inject(ItemService);
  private readonly positionService = inject(PositionService);
  private readonly eventService = inject(EventService);
  private readonly dialogService = inject(DialogService);

  protected readonly numberOfCols = injectTileColumns();
  protected readonly parameters = inject(ParametersIdentifierService);
  protected readonly deviceTypes = inject(DeviceDataService).deviceTypes;
  protected readonly userPreferences = inject(UserService).userPreferences;
  /**
   * No collar is named here: which one this is about is settled by the parameters that the effect
   * in the constructor sets.
   */
  protected readonly lastPosition = this.positionService.lastPosition.value;
  protected readonly eventDetails = this.eventService.eventDetails;
  /**
   * Undefined for a collar without an entry in the group map. The lookup follows both a new id and
   * a new map.
   */
  protected readonly collarGroups = computed(() => this.itemService.groupMap.collar().get(this.collarId()));

  /** As it was with the last collar until this one has been read, or the tab would go and take its selection along. */
  protected readonly hasTelemetry = linkedSignal<CollarDto | undefined, boolean>({
    source: this.collar,
    // A missing parameterDataList marks a collar that has not been read in full. After a collar
    // with telemetry, one without its list yet keeps true; as the very first collar it gives
    // false, since there is no last value. An empty list is truthy, so it already counts as read
    // and hasTelemetry decides.
    computation: (collar, last) => (collar?.parameterDataList ? hasTelemetry(collar) : !!last?.value),
  });

  constructor() {
    super();
    effect(() => {
      // Read only so that the effect depends on it: a new event version sets both parameters again
      // for the same collar. The object is built anew on each run, which a signal with default
      // equality takes as a change although type and id are the same.
      this.positionService.eventVersion();
      const collar: ItemParams = { itemType: 'collar', id: this.collarId() };
      this.positionService.lastPositionParams.set(collar);
      this.eventService.eventDetailsParams.set(collar);
    });
  }

  /**
   * Accepts a missing id, so a caller need not test for one first. True means that the cache holds
   * the entry which showDropOff will pass on.
   */
  protected hasDropOff(id: number | undefined): boolean {
    return id !== undefined && this.cache.dropOff.byId().has(id);
  }

  /**
   * Call it only with an id for which hasDropOff is true. For another id the lookup gives
   * undefined, and the dialog reads fields of its data as soon as it is constructed.
   */
  protected showDropOff(id: number): void {
    this.dialogService.open(DropoffStringComponent, { data: this.cache.dropOff.byId().get(id) });
  }
}
