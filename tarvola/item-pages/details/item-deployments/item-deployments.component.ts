/*
 * Connects the deployments of one item with the dialogs that change them. The timeline's
 * selections and the assign action both end in the deployment service, which opens the matching
 * dialog, so nothing is changed in this component itself. Whether the item is an animal or a
 * collar is told by an input and decides both the wording and the kind of assignment.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { AnyItemDto } from '#common/records/items/any-item';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import { DeploymentService } from '#web/items/deployments/deployment.service';
import { ItemService } from '#web/items/item/item.service';
import {
  type DeploymentSelection,
  DeploymentsTimelineComponent,
} from '#web/items/widgets/deployments-timeline/deployments-timeline.component';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DeploymentInfographicComponent } from '#web/shared/components/deployment-infographic/deployment-infographic.component';

/** The deployments of an animal or a collar with all that can be done to them: a tile, or the tab of a narrow window. */
@Component({
  selector: 'quillmark-item-deployments',
  imports: [
    CardComponent,
    DeploymentInfographicComponent,
    DeploymentsTimelineComponent,
    MatButtonModule,
    MatIconModule,
    MatTooltipModule,
  ],
  templateUrl: './item-deployments.component.html',
  styleUrl: './item-deployments.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ItemDeploymentsComponent {
  readonly type = input.required<'animal' | 'collar'>();
  readonly item = input.required<AnyItemDto>();
  /**
   * Off unless the parent allows it.
   */
  readonly canAssign = input(false);
  /**
   * Thanks to the transform, the bare attribute isTile in a template counts as true, while the
   * text "false" counts as false.
   */
  readonly isTile = input(false, { transform: booleanAttribute });

  protected readonly cache = inject(ItemEntityServices);
  protected readonly itemService = inject(ItemService);
  private readonly deploymentService = inject(DeploymentService);

  /**
   * The texts name the other side of the pair: an animal's page offers to assign a collar, and a
   * collar's page an animal.
   */
  protected readonly texts = computed(() =>
    this.type() === 'animal'
      ? { button: 'Assign Collar', hint: 'Assign collar to this animal.' }
      : { button: 'Assign animal', hint: 'Assign animal to this collar.' },
  );

  /**
   * The item shown is the known half of the new deployment, and the dialog is opened for the other
   * half. The type input alone picks the branch, so it has to agree with the item that is passed
   * in.
   */
  protected assign(): void {
    const item = this.item();
    this.deploymentService.animalDeploymentModal(
      this.type() === 'animal' ? { type: 'assignCollar', animal: item } : { type: 'assignAnimal', collar: item },
    );
  }

  /**
   * Only the cause "delete" leads to the delete dialog; any other one opens the deployment for
   * editing.
   */
  protected onSelectDeployment({ deployment, cause }: DeploymentSelection): void {
    if (cause === 'delete') this.deploymentService.deleteModal(deployment);
    else this.deploymentService.animalDeploymentModal({ type: 'edit', deployment });
  }
}
