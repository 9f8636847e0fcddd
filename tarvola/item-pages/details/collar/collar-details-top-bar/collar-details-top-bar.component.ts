/*
 * Derives the facts of a collar's top bar from the collar record alone. One computed builds the
 * whole list, so a new record replaces all facts together and none can be left over from the
 * record before. Position, distance, mortality and reception go through shared helpers, while the
 * other entries are put together here.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import type { CollarDto } from '#common/records/items/device';
import { currentDeployment } from '#web/items/deployments/deployment-dates';
import { ItemService } from '#web/items/item/item.service';
import { frequencyText, lastPositionOf } from '#web/items/widgets/detail-texts';
import { SideBarButtonsComponent } from '#web/items/widgets/top-bar/side-bar-buttons/side-bar-buttons.component';
import {
  distanceFact,
  mortalityFact,
  positionFact,
  receptionFact,
  type TopBarFact,
} from '#web/items/widgets/top-bar/top-bar-fact';
import { TopBarStripComponent } from '#web/items/widgets/top-bar/top-bar-strip/top-bar-strip.component';
import { TopBarTitleComponent } from '#web/items/widgets/top-bar/top-bar-title/top-bar-title.component';
import { Translator } from '#web/shared/format/translator';
import { ColorPickerComponent } from '#web/shared/inputs/color-picker/color-picker.component';

@Component({
  selector: 'quillmark-collar-details-top-bar',
  imports: [ColorPickerComponent, SideBarButtonsComponent, TopBarStripComponent, TopBarTitleComponent],
  templateUrl: './collar-details-top-bar.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CollarDetailsTopBarComponent {
  readonly collar = input.required<CollarDto>();

  protected readonly itemService = inject(ItemService);

  /**
   * The list has seven entries whatever the collar lacks, and their order is fixed here. A missing
   * value leaves its entry in place rather than shortening the list.
   */
  protected readonly facts = computed((): TopBarFact[] => {
    const collar = this.collar();
    // Without a current deployment the animal's name is undefined and no date range is asked for,
    // since the && stops before the Translator, which is given a deployment only if there is one.
    const deployment = currentDeployment(collar.deployments);
    return [
      positionFact(lastPositionOf(collar)),
      { header: 'Position Count', value: collar.positionCount },
      distanceFact(collar.distanceLastPosition),
      { header: 'Beacon Frequency', value: frequencyText(collar.beaconFrequency) },
      {
        header: 'Assigned Animal',
        value: deployment?.animalName,
        extraInfo: deployment && Translator.deploymentDateRange(deployment),
      },
      mortalityFact(collar.lastPositionMortalityStatus),
      receptionFact(collar.lastReception),
    ];
  });
}
