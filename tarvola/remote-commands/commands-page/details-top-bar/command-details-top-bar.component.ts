/*
 * Gathers the headline facts of one command for the strip at the top of its details. The command
 * comes in as a required input, and the facts are recomputed from it as pairs of header and value,
 * while the table's single selection is taken from a shared service and exposed to the template
 * next to them.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { CustomerCommandDto } from '#common/records/schedules/command';
import { TopBarStripComponent } from '#web/items/widgets/top-bar/top-bar-strip/top-bar-strip.component';
import { TopBarTitleComponent } from '#web/items/widgets/top-bar/top-bar-title/top-bar-title.component';
import { Translator } from '#web/shared/format/translator';
import { TableSelectionService } from '#web/table/selection/table-selection.service';
import { creationText } from '../command-states';

@Component({
  selector: 'quillmark-command-details-top-bar',
  imports: [MatButtonModule, MatIconModule, MatTooltipModule, TopBarStripComponent, TopBarTitleComponent],
  templateUrl: './command-details-top-bar.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CommandDetailsTopBarComponent {
  readonly command = input.required<CustomerCommandDto>();

  protected readonly selection = inject(TableSelectionService).singleSelection;
  protected readonly facts = computed(() => {
    const command = this.command();
    // Entries without a value are filtered out at the end, so a state that has no translation
    // leaves three facts instead of a header with nothing under it.
    return [
      { header: 'Device ID', value: command.idDevice },
      { header: 'Created At', value: creationText(command) },
      { header: 'Command Status', value: Translator.commandState(command.commandState) ?? undefined },
      { header: 'Device Command', value: Translator.deviceCommand(command.deviceCommand) },
    ].filter(({ value }) => value);
  });
}
