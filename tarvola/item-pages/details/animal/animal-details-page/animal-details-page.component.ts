/*
 * Brings both animal layouts into one page and leaves the logic to DetailsPage, which learns from
 * the constructor argument that the item is an animal.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { DetailsPage } from '../../details-page';
import { AnimalDetailsLayoutMobileComponent } from '../animal-details-layout-mobile/animal-details-layout-mobile.component';
import { AnimalDetailsLayoutComponent } from '../animal-details-layout/animal-details-layout.component';

@Component({
  selector: 'quillmark-animal-details-page',
  imports: [AnimalDetailsLayoutComponent, AnimalDetailsLayoutMobileComponent],
  templateUrl: './animal-details-page.component.html',
  styleUrl: './animal-details-page.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AnimalDetailsPageComponent extends DetailsPage {
  constructor() {
    super('animal');
  }
}
