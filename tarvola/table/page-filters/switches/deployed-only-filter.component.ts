/*
 * A filter that is only a switch and takes all its behaviour from `SwitchFilter`, including the
 * inherited enabling field and the empty tooltip.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FilterHeaderComponent } from '../../filter-controls/filter-header/filter-header.component';
import { SwitchFilter } from './switch-filter';

@Component({
  selector: 'quillmark-deployed-only',
  imports: [FilterHeaderComponent],
  templateUrl: './switch-filter.html',
  styleUrl: './switch-filter.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DeployedOnlyFilterComponent extends SwitchFilter {}
