/*
 * Works out what one row shows: a text for every device column, or a gap that the store's value
 * fills, along with whether the row is changed, unavailable or can be reset. Most settings are
 * read from the view, which is handed over whole. The view is imported as a type alone, since it
 * imports the tabs, which import this row; a real import would close a circle.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import { ParameterDataService } from '../../display/parameter-data.service';
import type { ParameterWithData } from '../../display/parameter-with-data';
import { getFormattedVisibilityFlags } from '../../display/visibility-flags';
import type { ParameterViewComponent } from '../parameter-view.component';
import type { ByParameterId } from '../parameter-view-types';
import { ParameterValueComponent } from '../value/parameter-value.component';
import { shortened } from '../value/shortened';

/** A parameter's name, its values, and what the host says about it. The layout around it places them. */
@Component({
  selector: 'quillmark-parameter-row',
  imports: [MatIconModule, MatTooltipModule, ParameterValueComponent],
  templateUrl: './parameter-row.component.html',
  styleUrl: './parameter-row.component.scss',
  host: {
    class: 'parameter-row',
    '[class.empty-value]': '!row().factory?.data && !row().user?.data',
    '[class.differing-row]': "view().showMode() === 'all' && view().differingParameterIds()?.has(id())",
  },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ParameterRowComponent {
  readonly view = input.required<ParameterViewComponent>();
  readonly row = input.required<ParameterWithData>();
  /** The devices' own texts, a column for each. Without columns, or where one has no text, the store's value is shown. */
  readonly columns = input.required<readonly Pick<ByParameterId<string>, 'get'>[]>();
  readonly isEditable = input.required<boolean>();
  readonly disabled = input(false);
  readonly hideLabel = input(false, { transform: booleanAttribute });

  readonly changeParameterData = output<ParameterDataEntry>();

  protected readonly store = inject(ParameterDataService);

  protected readonly id = computed(() => this.row().parameter.id);
  protected readonly isUnavailable = computed(() => this.view().disabledByParameterId()?.get(this.id()) ?? false);
  protected readonly isChanged = computed(() => this.view().changedIds().has(this.id()));
  protected readonly warningTooltip = computed(() => this.view().warningTooltipByParameterId()?.get(this.id()));

  /**
   * Offered for a loaded user value that differs from the factory's, such as 5 against 3. Once the
   * row has an edit it is withdrawn, and a user entry without data has nothing to reset.
   */
  protected readonly showResetParameter = computed(() => {
    const { user, factory } = this.row();
    return this.view().showReset() && !this.isChanged() && user?.data != null && user.data !== factory?.data;
  });

  /**
   * The single undefined stands for a row without columns, so that one cell remains for the
   * store's value.
   */
  protected readonly texts = computed(() => {
    const values = this.columns().map((column) => column.get(this.id()));
    return values.length > 0 ? values.map((value) => this.shown(value)) : [undefined];
  });

  /**
   * An empty text is a text and is kept; null and undefined alone give way to the store's value. A
   * warning of the host replaces the tooltip of the shortened text.
   */
  private shown(value: string | undefined): { text: string; tooltip: string } | undefined {
    if (value == null) return undefined;
    const flags = getFormattedVisibilityFlags(this.row().parameter, value, this.view().subsystems());
    const { text, tooltip } = shortened(flags ?? value);
    return { text, tooltip: this.warningTooltip() || tooltip };
  }
}
