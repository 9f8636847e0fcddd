/*
 * Renders a row with one title per entry of the value overrides, laid out by a grid template set
 * on the host element. The number of titles and the width inputs determine that template.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { gridColumnsTemplate } from '#web/shared/devices/grid-columns-template';
import type { ColumnWidths, ValueOverrides } from '../parameter-view-types';

/** The accordion's title row. A host that scrolls the view itself puts it above, and hides the view's own. */
@Component({
  selector: 'quillmark-parameter-view-header',
  templateUrl: './parameter-view-header.component.html',
  styleUrl: './parameter-view-header.component.scss',
  host: { '[style.grid-template-columns]': 'gridColumns()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ParameterViewHeaderComponent {
  readonly valueOverrideByParameterId = input<ValueOverrides | null>();
  readonly columnWidth = input('180px');
  readonly columnWidthByDeviceCount = input<ColumnWidths | null>();

  /**
   * The keys serve as titles in the order in which the map holds them. Null or undefined overrides
   * give no titles, and the grid is then asked for 0 columns.
   */
  protected readonly titles = computed(() => [...(this.valueOverrideByParameterId()?.keys() ?? [])]);
  protected readonly gridColumns = computed(() =>
    gridColumnsTemplate(this.titles().length, this.columnWidth(), this.columnWidthByDeviceCount()),
  );
}
