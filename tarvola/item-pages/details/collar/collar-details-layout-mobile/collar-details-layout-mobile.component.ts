/*
 * Declares the tabbed mobile view of one collar. The collar itself comes from CollarLayout, and
 * the only state added here is its current deployment, derived again whenever the collar changes.
 */
import { ChangeDetectionStrategy, Component, computed } from '@angular/core';
import { MatTabsModule } from '@angular/material/tabs';
import { currentDeployment } from '#web/items/deployments/deployment-dates';
import { CollarDetailsComponent } from '#web/items/widgets/collar-details/collar-details.component';
import { UsersDetailsComponent } from '#web/items/widgets/users-details/users-details.component';
import { TarvolaMapComponent } from '#web/map-pages/tarvola-map/tarvola-map.component';
import { ItemDeploymentsComponent } from '../../item-deployments/item-deployments.component';
import { CollarLayout } from '../collar-layout';

@Component({
  selector: 'quillmark-collar-details-layout-mobile',
  imports: [
    CollarDetailsComponent,
    ItemDeploymentsComponent,
    MatTabsModule,
    TarvolaMapComponent,
    UsersDetailsComponent,
  ],
  templateUrl: './collar-details-layout-mobile.component.html',
  styleUrl: './collar-details-layout-mobile.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CollarDetailsLayoutMobileComponent extends CollarLayout {
  /**
   * While no collar is found, the imported function receives undefined in place of the
   * deployments. Inside the arrow the bare name means that function, not this property.
   */
  protected readonly currentDeployment = computed(() => currentDeployment(this.collar()?.deployments));
}
