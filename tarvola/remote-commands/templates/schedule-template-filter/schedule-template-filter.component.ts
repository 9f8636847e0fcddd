/*
 * Shows the filter of the template list without applying it: the current filter and the selectable
 * owners come in as inputs, and a change of name, type or owners leaves through an output of its
 * own. The parent has to pass the changed filter back in for `searchFilter` to follow.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { MatInputModule } from '@angular/material/input';
import { MatSelectModule } from '@angular/material/select';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import { CardComponent } from '#web/shared/components/card/card.component';
import type { ScheduleTemplateFilter, TemplateOwnerChoice } from '../../command/schedule-templates-provider';
import { TEMPLATE_TYPES } from '../template-types';

@Component({
  selector: 'rc-schedule-template-filter',
  imports: [CardComponent, MatInputModule, MatSelectModule],
  templateUrl: './schedule-template-filter.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ScheduleTemplateFilterComponent {
  readonly searchFilter = input.required<ScheduleTemplateFilter>();
  readonly availableUserAccounts = input<readonly TemplateOwnerChoice[]>([]);

  readonly templateNameChange = output<string>();
  /**
   * Can carry undefined, so a listener must handle the case without a type.
   */
  readonly scheduleTypeChange = output<ScheduleType | undefined>();
  readonly userIdsChange = output<number[]>();

  protected readonly types = TEMPLATE_TYPES;
}
