/*
 * Builds the facts and actions of the bar above an animal's details. The facts are computed from
 * the animal input alone, so they follow each new animal object, and collar and status depend on a
 * current deployment. The map and position actions hand the animal to the tree selection and then
 * change the page.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatMenuModule } from '@angular/material/menu';
import { MatTooltipModule } from '@angular/material/tooltip';
import { Router } from '@angular/router';
import type { AnimalDto } from '#common/records/items/animal';
import { currentDeployment } from '#web/items/deployments/deployment-dates';
import { ItemService } from '#web/items/item/item.service';
import { TreeSelectionService } from '#web/items/tree/tree-selection.service';
import { distanceText } from '#web/items/widgets/detail-texts';
import { SideBarButtonsComponent } from '#web/items/widgets/top-bar/side-bar-buttons/side-bar-buttons.component';
import { positionFact, receptionFact, type TopBarFact } from '#web/items/widgets/top-bar/top-bar-fact';
import { TopBarStripComponent } from '#web/items/widgets/top-bar/top-bar-strip/top-bar-strip.component';
import { TopBarTitleComponent } from '#web/items/widgets/top-bar/top-bar-title/top-bar-title.component';
import { Translator } from '#web/shared/format/translator';
import { ColorPickerComponent } from '#web/shared/inputs/color-picker/color-picker.component';

/**
 * A mortality status in the last position wins, even over a date of death. Without one, a date of
 * death or any deployment that ended with DEAD, earlier ones included, gives 'Dead'; an animal
 * with neither is 'Unknown'.
 */
function statusOf({ lastPosition, dateOfDeath, deployments }: AnimalDto): string {
  if (lastPosition?.mortalityStatus) return Translator.mortalityStatusShort(lastPosition.mortalityStatus);
  return dateOfDeath || deployments?.some(({ endType }) => endType === 'DEAD') ? 'Dead' : 'Unknown';
}

@Component({
  selector: 'quillmark-animal-details-top-bar',
  imports: [
    ColorPickerComponent,
    MatButtonModule,
    MatIconModule,
    MatMenuModule,
    MatTooltipModule,
    SideBarButtonsComponent,
    TopBarStripComponent,
    TopBarTitleComponent,
  ],
  templateUrl: './animal-details-top-bar.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AnimalDetailsTopBarComponent {
  readonly animal = input.required<AnimalDto>();

  protected readonly itemService = inject(ItemService);
  private readonly treeSelection = inject(TreeSelectionService);
  private readonly router = inject(Router);

  protected readonly facts = computed((): TopBarFact[] => {
    const animal = this.animal();
    // Without a current deployment this is undefined, and so are the values of Assigned Collar and
    // Status; both entries stay in the list, so it always has six facts.
    const deployment = currentDeployment(animal.deployments);
    return [
      positionFact(animal.lastPosition),
      { header: 'Position Count', value: animal.positionCount },
      { header: 'Distance to last Position', value: distanceText(animal.distanceLastPosition) },
      {
        header: 'Assigned Collar',
        value: deployment?.collarId,
        extraInfo: deployment && Translator.deploymentDateRange(deployment),
      },
      { header: 'Status', value: deployment && statusOf(animal) },
      receptionFact(animal.lastReception),
    ];
  });

  protected showOn(page: '/positions' | '/map'): void {
    // The selection takes a list of ids, here just this animal. It and the tab are set before the
    // navigation starts, so the next page can find them in place.
    this.treeSelection.setSelection([this.animal().id]);
    this.treeSelection.selectTab('animal');
    // The promise is dropped on purpose, as nothing here waits for the navigation to end.
    void this.router.navigateByUrl(page);
  }
}
