/*
 * Shows one deployment as labelled rows and decides whether the user may edit it. The deployment,
 * animal and collar come in as separate optional inputs: the rows need only the deployment, the
 * edit right only the other two. The component changes nothing itself; a request to edit leaves
 * through the output.
 */
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { AnimalDto } from '#common/records/items/animal';
import type { DeploymentDto } from '#common/records/items/deployment';
import type { CollarDto } from '#common/records/items/device';
import { isAtLeastDataManager } from '#web/items/shares/role-tests';
import type { DeploymentSelection } from '#web/items/widgets/deployments-timeline/deployments-timeline.component';
import { deploymentDayText } from '#web/items/widgets/detail-texts';
import { DetailsRowsComponent } from '#web/items/widgets/details-rows/details-rows.component';
import { presentRows } from '#web/shared/components/device-specs/spec-row';
import { Translator } from '#web/shared/format/translator';

/**
 * Needs both parts, so a missing latitude or longitude never shows half a pair: 48.1 and 11.5 give
 * '48.1, 11.5', while 48.1 alone gives undefined.
 */
const coordinatesText = (latitude?: number, longitude?: number) => latitude && longitude && `${latitude}, ${longitude}`;

@Component({
  selector: 'quillmark-recent-deployment-details',
  imports: [DetailsRowsComponent, MatButtonModule, MatIconModule, MatTooltipModule],
  templateUrl: './recent-deployment-details.component.html',
  styleUrl: './recent-deployment-details.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RecentDeploymentDetailsComponent {
  readonly deployment = input<DeploymentDto>();
  readonly animal = input<AnimalDto>();
  readonly collar = input<CollarDto>();

  /**
   * Carries a DeploymentSelection rather than the bare deployment, and the parent has to act on
   * it.
   */
  readonly editDeployment = output<DeploymentSelection>();

  /**
   * A sufficient role on either item is enough. An input that is not set passes an undefined role,
   * so a collar hidden from the user does not stop a manager of the animal from editing.
   */
  protected readonly canEdit = computed(() =>
    [this.animal(), this.collar()].some((item) => isAtLeastDataManager(item?.role)),
  );

  protected readonly rows = computed(() => {
    // An empty object stands in for a missing deployment, so each field below reads as undefined
    // and no row needs its own check.
    const deployment: Partial<DeploymentDto> = this.deployment() ?? {};
    return presentRows({
      Start: deploymentDayText(deployment.startDate),
      Age: Translator.deploymentAge(deployment.age),
      'Weight (kg)': deployment.weight,
      'Start Coordinations': coordinatesText(deployment.startLatitude, deployment.startLongitude),
      'Deploy On Person': deployment.startPerson,
      End: deploymentDayText(deployment.endDate),
      'End Type': Translator.deploymentEndType(deployment.endType),
      'End Cordinations': coordinatesText(deployment.endLatitude, deployment.endLongitude),
      'Deploy Off Person': deployment.endPerson,
    });
  });
}
