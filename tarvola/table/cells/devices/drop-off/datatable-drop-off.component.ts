/*
 * Shows the id and tooltip of an attached drop-off, both worked out from the row by shared
 * helpers, or lets the user search the available ids. The state forms a chain: a change of the
 * attached id ends the editing, a change of the editing state clears the text, and the text
 * filters the options.
 */
import {
  afterRenderEffect,
  ChangeDetectionStrategy,
  Component,
  computed,
  ElementRef,
  input,
  linkedSignal,
  output,
  viewChild,
} from '@angular/core';
import { MatAutocompleteModule } from '@angular/material/autocomplete';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { containing } from '#web/shared/format/containing';
import { attachedDropOffId, type DropOffCellRow, dropOffTooltip } from './drop-off-tooltip';

/** The drop-off that is attached to a collar, or the means to choose one. */
@Component({
  selector: 'table-datatable-drop-off',
  imports: [MatAutocompleteModule, MatIconModule, MatTooltipModule],
  templateUrl: './datatable-drop-off.component.html',
  styleUrl: '../../shared/cell.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableDropOffComponent<Row extends DropOffCellRow = DropOffCellRow> {
  readonly row = input<Row>();
  readonly dropOffIds = input<readonly number[]>();

  readonly addDropOffId = output<{ dropOffId: number; row: Row }>();

  private readonly field = viewChild<ElementRef<HTMLElement>>('field');

  protected readonly attachedId = computed(() => attachedDropOffId(this.row() ?? {}));
  protected readonly tooltip = computed(() => dropOffTooltip(this.row() ?? {}));
  /**
   * Can be set from the template, but falls back to false once the attached id changes. A new row
   * object with the same id leaves the editing open.
   */
  protected readonly isEditing = linkedSignal({ source: this.attachedId, computation: () => false });
  /**
   * Cleared whenever editing starts or ends, so an old search does not narrow the next one.
   */
  protected readonly text = linkedSignal({ source: this.isEditing, computation: () => '' });
  protected readonly filteredOptions = computed(() => {
    const matches = containing(this.text());
    return (this.dropOffIds() ?? []).filter((id) => matches(String(id)));
  });

  constructor() {
    // Reading the field inside the effect makes it run again when the element appears, which then
    // gets the focus. While there is no field, nothing happens.
    afterRenderEffect(() => this.field()?.nativeElement.focus());
  }
}
