/*
 * Declares the tabbed mobile view of one animal and adds no logic of its own: the animal, its
 * current deployment and that deployment's collar come from AnimalLayout, which looks them up in
 * the cache by the animalId input.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { MatTabsModule } from '@angular/material/tabs';
import { CollarDetailsComponent } from '#web/items/widgets/collar-details/collar-details.component';
import { UsersDetailsComponent } from '#web/items/widgets/users-details/users-details.component';
import { TarvolaMapComponent } from '#web/map-pages/tarvola-map/tarvola-map.component';
import { ItemDeploymentsComponent } from '../../item-deployments/item-deployments.component';
import { AnimalDetailsComponent } from '../animal-details/animal-details.component';
import { AnimalLayout } from '../animal-layout';

/**
 * OnPush suits the inherited computed signals, which mark a template that reads them for a check.
 */
@Component({
  selector: 'quillmark-animal-details-layout-mobile',
  imports: [
    AnimalDetailsComponent,
    CollarDetailsComponent,
    ItemDeploymentsComponent,
    MatTabsModule,
    TarvolaMapComponent,
    UsersDetailsComponent,
  ],
  templateUrl: './animal-details-layout-mobile.component.html',
  styleUrl: './animal-details-layout-mobile.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AnimalDetailsLayoutMobileComponent extends AnimalLayout {}
