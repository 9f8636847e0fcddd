/*
 * Supplies the labels of one row's command to the template, taking the wording and order from the
 * content service. Whether the command is expanded lives in the shared collapse service and not in
 * this cell, so opening one can close another elsewhere.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { TableCollapseService } from '../../../selection/table-collapse.service';
import { ChipRowComponent } from '../../shared/chip-row/chip-row.component';
import { type CommandContent, CommandContentService, type ParameterNames } from '../command-content.service';

/** What a command carries. One command at a time is expanded, over all tables. */
@Component({
  selector: 'table-datatable-command-content',
  imports: [ChipRowComponent],
  templateUrl: './datatable-command-content.component.html',
  styleUrl: '../../shared/cell.scss',
  host: { '[class.compact]': 'isCompactMode()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableCommandContentComponent {
  readonly row = input<CommandContent & { idCommand?: number }>();
  readonly parameters = input<ParameterNames>();
  readonly isCompactMode = input(false);

  protected readonly collapseService = inject(TableCollapseService);
  private readonly contentService = inject(CommandContentService);

  /**
   * Depends on the parameters as well as the row, so ids shown before the parameters arrive give
   * way to names.
   */
  protected readonly combinedStrings = computed(() =>
    this.contentService.getCombinedStrings(this.row(), this.parameters()),
  );
}
