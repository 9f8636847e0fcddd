import { ChangeDetectionStrategy, Component, computed, input, model, output } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';

/** Texts as chips: the first with a counter, or all of them. None of its clicks reaches the table row. */
@Component({
  selector: 'table-chip-row',
  imports: [MatIconModule, MatTooltipModule],
  templateUrl: './chip-row.component.html',
  styleUrls: ['../cell.scss', './chip-row.component.scss'],
  host: { '(click)': '$event.stopPropagation()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ChipRowComponent {
  readonly values = input.required<readonly string[]>();
  readonly expanded = model(false);

  readonly chipClick = output();

  protected readonly shown = computed(() => (this.expanded() ? this.values() : this.values().slice(0, 1)));
  protected readonly tooltip = computed(() => this.values().join(', '));
}
