/*
 * Sorts the deployments of one item and prepares a title, rows and flags for each, so that the
 * template has little left to decide. The type input says whose timeline it is, and with that
 * which partner the titles and links point to: animals for a collar, collars for an animal. The
 * collars and animals lists serve as the user's known items, from which roles and access are read.
 * Dragging scrolls the host element itself.
 */
import { ChangeDetectionStrategy, Component, computed, ElementRef, inject, input, output } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { Router } from '@angular/router';
import type { DeploymentDto } from '#common/records/items/deployment';
import type { ItemDto } from '#common/records/items/item';
import { DetailsItemComponent } from '#web/shared/components/details-item/details-item.component';
import { presentRows } from '#web/shared/components/device-specs/spec-row';
import { Translator } from '#web/shared/format/translator';
import { ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import { PointerDragDirective, type Travel } from '#web/shared/pointer-drag/pointer-drag.directive';
import { currentDeployment } from '../../deployments/deployment-dates';
import { isAtLeastDataManager } from '../../shares/role-tests';
import { always, deploymentDayText } from '../detail-texts';

/**
 * Tells the page which deployment a button belongs to and what was asked; nothing is changed or
 * deleted here.
 */
export interface DeploymentSelection {
  deployment: DeploymentDto;
  cause: 'edit' | 'delete';
}

type ItemsWithRoles = readonly Pick<ItemDto, 'id' | 'role'>[];

/**
 * Gives undefined for an item that is not in the list, which is how an item unknown to the user
 * ends up without a role.
 */
const roleOn = (items: ItemsWithRoles, itemId: number) => items.find(({ id }) => id === itemId)?.role;

/** The deployments of one animal or collar, oldest first. The page carries out what the buttons ask for. */
@Component({
  selector: 'quillmark-deployments-timeline',
  imports: [DetailsItemComponent, MatButtonModule, MatIconModule, MatTooltipModule, PointerDragDirective],
  templateUrl: './deployments-timeline.component.html',
  styleUrl: './deployments-timeline.component.scss',
  host: { '[class]': 'isHorizontal() ? "horizontal" : "vertical"' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DeploymentsTimelineComponent {
  readonly deployments = input<readonly DeploymentDto[]>();
  /** Whose timeline this is. */
  readonly type = input<'animal' | 'collar'>('animal');
  /**
   * Also decides where a collar link leads: a collar missing from this list is asked for instead
   * of opened.
   */
  readonly collars = input<ItemsWithRoles>([]);
  readonly animals = input<ItemsWithRoles>([]);
  readonly isHorizontal = input(true);
  readonly hasView = input(true);
  readonly hasEdit = input(true);

  readonly selectDeployment = output<DeploymentSelection>();
  readonly askCollarPermmision = output<{ target: 'collar'; ids: number[] }>();

  private readonly router = inject(Router);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /**
   * The scroll offset at the moment the drag began, in pixels.
   */
  private dragStart = 0;

  protected readonly partner = computed(() => (this.type() === 'collar' ? 'Animal' : 'Collar'));

  /**
   * toSorted returns a new array, so the parent's input keeps its order. The computed reads the
   * type, hasEdit and both role lists as well, so a late list of roles refreshes canEdit.
   */
  protected readonly sortedDeployments = computed(() =>
    (this.deployments() ?? [])
      .toSorted((first, second) => Date.parse(first.startDate) - Date.parse(second.startDate))
      .map((deployment) => ({
        deployment,
        title: this.type() === 'collar' ? deployment.animalName : `Collar: ${deployment.collarId}`,
        isCurrent: currentDeployment([deployment]) !== undefined,
        canEdit: this.hasEdit() && this.canEdit(deployment),
        rows: presentRows({
          'Start Date': always(deploymentDayText(deployment.startDate)),
          'End Date': always(deploymentDayText(deployment.endDate)),
          Comment: always(Translator.trimString(deployment.comment, 30)),
        }),
      })),
  );

  /**
   * From a collar's timeline the animal's page opens without a lookup. From an animal's timeline
   * the collar must be among the known ones; otherwise its id goes out as a request for permission
   * and the page stays.
   */
  protected onLinkToDeployment({ animalId, collarId }: DeploymentDto): void {
    if (this.type() === 'collar') {
      void this.router.navigateByUrl(ItemTypeHelper.toRoute('animal', animalId));
    } else if (this.collars().some(({ id }) => id === collarId)) {
      void this.router.navigateByUrl(ItemTypeHelper.toRoute('collar', collarId));
    } else {
      this.askCollarPermmision.emit({ target: 'collar', ids: [collarId] });
    }
  }

  /**
   * Has to run before drag, which measures from the offset kept here.
   */
  protected startDrag(): void {
    this.dragStart = this.element.scrollLeft;
  }

  /**
   * Works from the stored start rather than the present offset, so repeated calls within one drag
   * do not add up. Starting at 200, a travel of 50 to the right sets 150, and the content follows
   * the pointer.
   */
  protected drag({ x }: Travel): void {
    this.element.scrollLeft = this.dragStart - x;
  }

  /**
   * A sufficient role on either side is enough, so a user who manages the animal can edit even
   * when the collar is not in the list.
   */
  private canEdit({ animalId, collarId }: DeploymentDto): boolean {
    return (
      isAtLeastDataManager(roleOn(this.collars(), collarId)) || roleOn(this.animals(), animalId) === 'DATA_MANAGER'
    );
  }
}
