/*
 * Backs the card layout of one animal. The animal comes from AnimalLayout's cache lookup, while
 * its status events go through the shared EventService: an effect sets the query there, and the
 * template gets the service's eventDetails under another name. The effect runs again when the
 * animal's id or PositionService's eventVersion changes.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject } from '@angular/core';
import { DeviceDataService } from '#web/items/catalogue/device-data.service';
import { recentDeployment } from '#web/items/deployments/deployment-dates';
import { DeploymentService } from '#web/items/deployments/deployment.service';
import { PositionService } from '#web/items/positions/position.service';
import { EventService } from '#web/items/events/event.service';
import { CollarDetailsComponent } from '#web/items/widgets/collar-details/collar-details.component';
import { EventsStatusComponent } from '#web/items/widgets/events-status/events-status.component';
import { UsersDetailsComponent } from '#web/items/widgets/users-details/users-details.component';
import { CardComponent } from '#web/shared/components/card/card.component';
import { ItemDeploymentsComponent } from '../../item-deployments/item-deployments.component';
import { injectTileColumns } from '../../tile-columns';
import { AnimalDetailsTopBarComponent } from '../animal-details-top-bar/animal-details-top-bar.component';
import { AnimalDetailsComponent } from '../animal-details/animal-details.component';
import { AnimalLayout } from '../animal-layout';
import { RecentDeploymentDetailsComponent } from '../recent-deployment-details/recent-deployment-details.component';

@Component({
  selector: 'quillmark-animal-details-layout',
  imports: [
    AnimalDetailsComponent,
    AnimalDetailsTopBarComponent,
    CardComponent,
    CollarDetailsComponent,
    EventsStatusComponent,
    ItemDeploymentsComponent,
    RecentDeploymentDetailsComponent,
    UsersDetailsComponent,
  ],
  templateUrl: './animal-details-layout.component.html',
  styleUrl: './animal-details-layout.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AnimalDetailsLayoutComponent extends AnimalLayout {
  private readonly eventService = inject(EventService);

  protected readonly deploymentService = inject(DeploymentService);
  protected readonly deviceTypes = inject(DeviceDataService).deviceTypes;
  protected readonly numberOfCols = injectTileColumns();
  protected readonly statusEvents = this.eventService.eventDetails;
  /**
   * The inner call goes to the imported function, not to this property, which is reachable only
   * through this.
   */
  protected readonly recentDeployment = computed(() => recentDeployment(this.animal()?.deployments));

  constructor() {
    super();
    const { eventVersion } = inject(PositionService);
    // Undefined until the animal is in the cache. As a computed it passes on only a changed id, so
    // a refreshed animal object with the same id does not run the effect again.
    const knownId = computed(() => this.animal()?.id);
    effect(() => {
      // The value is not used; reading it makes the effect depend on it. Without this line the
      // same animal's query would not be set again after a new version.
      eventVersion();
      this.eventService.eventDetailsParams.set({ itemType: 'animal', id: knownId() });
    });
  }
}
