/*
 * Turns one animal into labelled rows of text for the details list. A single computed reads the
 * animal and the species map, prepares each value and passes them all to presentRows, so a change
 * of either signal rebuilds the rows.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { AnimalDto } from '#common/records/items/animal';
import { MobileService } from '#web/core/services/mobile.service';
import { currentDeployment } from '#web/items/deployments/deployment-dates';
import { DeploymentService } from '#web/items/deployments/deployment.service';
import { AnimalSpeciesService } from '#web/items/item/animal-species.service';
import { always, calendarDayText, recentPositionText } from '#web/items/widgets/detail-texts';
import { DetailsRowsComponent } from '#web/items/widgets/details-rows/details-rows.component';
import { presentRows } from '#web/shared/components/device-specs/spec-row';
import { Translator } from '#web/shared/format/translator';

/**
 * Shared by the free-text rows for notes, description and death comment, so that they are cut at
 * the same length; it accepts undefined, as these texts are optional.
 */
const short = (text: string | undefined) => Translator.trimString(text, 8);

@Component({
  selector: 'quillmark-animal-details',
  imports: [DetailsRowsComponent, MatButtonModule, MatIconModule, MatTooltipModule],
  templateUrl: './animal-details.component.html',
  styleUrl: './animal-details.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AnimalDetailsComponent {
  /**
   * Optional, unlike the top bar's input, so the component can be created before the animal is
   * known.
   */
  readonly animal = input<AnimalDto>();

  protected readonly isNarrow = inject(MobileService).isOn;
  protected readonly deploymentService = inject(DeploymentService);
  /**
   * Kept as the signal itself and read inside rows; reading it here once would freeze the map as
   * it was at creation.
   */
  private readonly speciesOfAnimals = inject(AnimalSpeciesService).speciesMap.animal;

  protected readonly rows = computed(() => {
    const animal = this.animal();
    // No animal gives no rows at all, rather than rows with empty values.
    if (!animal) return [];
    const { animalSpeciesId, distanceLastPosition: distance, lastPosition } = animal;
    const deployment = currentDeployment(animal.deployments);
    // The species map is keyed by the animal's id, not the species id; without a translated name
    // the raw species id is shown. A distance of 1234.6 becomes '1,235 m'. Status needs a
    // mortality status in the last position, so a date of death alone does not fill it.
    return presentRows({
      Species: animalSpeciesId && (Translator.species(this.speciesOfAnimals().get(animal.id)) || animalSpeciesId),
      'Animal Name': always(animal.name),
      'Personal Notes': short(animal.label),
      'Animal Sex': animal.animalSex,
      Description: short(animal.description),
      'Position Count': animal.positionCount,
      'Distance to last Position': distance && `${Math.round(distance).toLocaleString('en-US')} m`,
      'Assigned Collar':
        deployment && `${deployment.collarId} - Deployed: ${Translator.deploymentDateRange(deployment)}`,
      'Recent Position LAT/LON': recentPositionText(lastPosition),
      Status: lastPosition?.mortalityStatus && Translator.animalMortalityStatus(animal),
      'Last Reception [UTC]': Translator.utcDate(animal.lastReception),
      'Date of Birth': calendarDayText(animal.dateOfBirth),
      'Date of Death': calendarDayText(animal.dateOfDeath),
      'Death Comment': short(animal.deathComment),
    });
  });
}
