import { ChangeDetectionStrategy, Component } from '@angular/core';
import { InfoPopoverComponent } from '../info-popover/info-popover.component';

/** An info icon with the picture that explains how a deployment ties a collar's data to an animal. */
@Component({
  selector: 'quillmark-deployment-infographic',
  imports: [InfoPopoverComponent],
  templateUrl: './deployment-infographic.component.html',
  styleUrl: './deployment-infographic.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DeploymentInfographicComponent {}
