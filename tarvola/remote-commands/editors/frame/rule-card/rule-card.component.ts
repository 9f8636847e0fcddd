import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { AnyScheduleService } from '../any-schedule-service';

export interface SummaryPart {
  icon: string;
  text: string;
}

const ruleTooltips = { deletable: 'Delete Rule', last: 'Specify at least one rule' };
const cameraTooltips = { deletable: 'Delete Schedule', last: 'Specify at least one schedule' };

/**
 * The frame of one rule. The slot `settings` shows beside the title while the rule is expanded, `summary` in its place
 * while it is collapsed; the slot `ruleActions` stands before "Remove Rule".
 */
@Component({
  selector: 'rc-rule-card',
  imports: [MatButtonModule, MatIconModule, MatTooltipModule],
  host: { class: 'surface' },
  templateUrl: './rule-card.component.html',
  styleUrl: './rule-card.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RuleCardComponent {
  readonly service = input.required<AnyScheduleService>();
  readonly index = input.required<number>();
  /** The rule's position in the list, from 0. */
  readonly order = input.required<number>();
  readonly summary = input<readonly SummaryPart[]>([]);
  readonly readonly = input(false);
  /** The only rule may be removed too. */
  readonly isRulesDeletable = input(false);

  readonly remove = output<number>();

  protected readonly isExpanded = computed(() => !!this.service().isRuleExpanded()[this.index()]);
  protected readonly isDeletable = computed(() => this.isRulesDeletable() || this.service().ruleList().length > 1);
  protected readonly removeTooltip = computed(() => {
    const tooltips = this.service().scheduleType === 'CAMERA' ? cameraTooltips : ruleTooltips;
    return this.isDeletable() ? tooltips.deletable : tooltips.last;
  });

  protected toggle(): void {
    this.service().toggleRule(this.index());
  }

  protected expand(): void {
    if (!this.isExpanded()) this.toggle();
  }
}
