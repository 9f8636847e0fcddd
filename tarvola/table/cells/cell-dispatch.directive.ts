/*
 * Creates the cell component that a column names and keeps it in step with the row. One effect
 * looks up the registry entry, asks the loader for the component type and works out the inputs;
 * `draw` then updates the existing component or replaces it. Outputs are bound once at creation
 * and go through `forward`, which finds the column's listener when the event arrives.
 */
import {
  type ComponentRef,
  computed,
  Directive,
  effect,
  inject,
  input,
  output,
  outputBinding,
  reflectComponentType,
  type Type,
  untracked,
  ViewContainerRef,
} from '@angular/core';
import { memberOf } from '#web/shared/objects/member-of';
import type { RowId } from '../selection/table-selection.service';
import { CellLoaderService } from './cell-loader.service';
import { type CellEntry, cellRegistry, checkboxCellName } from './cell-registry';
import type { CheckboxToggleEvent } from './checkbox/datatable-checkbox.component';
import type { DatatableColumnComponent } from './column-component';

const entries = new Map<string, CellEntry>(Object.entries(cellRegistry));

/** Draws the component that a column names, and wires its inputs and outputs to the row. */
@Directive({ selector: '[tableCell]' })
export class CellDispatchDirective<Row> {
  readonly tableCell = input.required<DatatableColumnComponent<Row>>();
  readonly row = input.required<Row>();
  readonly isCompact = input(false);
  readonly selectionId = input<RowId>();

  /** Comes before the column's own output, which so sees a Shift range already selected. */
  readonly checkboxToggle = output<CheckboxToggleEvent>();

  private readonly container = inject(ViewContainerRef);
  private readonly loader = inject(CellLoaderService);
  /**
   * A name missing from the registry gives undefined, and nothing is drawn.
   */
  private readonly entry = computed(() => entries.get(this.tableCell().name));
  private cell?: ComponentRef<unknown>;
  private boundInputs = '';

  constructor() {
    effect(() => {
      const entry = this.entry();
      const type = entry && this.loader.typeOf(entry);
      const inputs = type ? this.inputValues() : {};
      // The effect must depend only on what is read above. Tracking the signals that a cell reads
      // while it is created would run it again for those too.
      untracked(() => this.draw(type, inputs));
    });
  }

  private inputValues(): Record<string, unknown> {
    const { name, input = {} } = this.tableCell();
    const values: Record<string, unknown> = {};
    for (const [inputName, valueOf] of Object.entries(input)) {
      // Each configured input is a function of the row; entries of another kind are left out.
      if (typeof valueOf === 'function') values[inputName] = valueOf(this.row());
    }
    const compactInput = this.entry()?.compactInput;
    if (compactInput) values[compactInput] = this.isCompact();
    if (name === checkboxCellName) values['selectionId'] = this.selectionId();
    return values;
  }

  private draw(type: Type<unknown> | undefined, inputs: Record<string, unknown>): void {
    // Only a new component gives an input that is no longer bound its default back.
    const boundInputs = Object.keys(inputs).join();
    // A new row with the same input names reuses the component and only sets values. Going from
    // "text" to "text,icon" or to another type builds a new one.
    if (this.cell?.componentType !== type || this.boundInputs !== boundInputs) {
      // Also destroys the former component, so at most one is present.
      this.container.clear();
      this.cell = type && this.create(type);
      this.boundInputs = boundInputs;
    }
    for (const [name, value] of Object.entries(inputs)) this.cell?.setInput(name, value);
  }

  private create(type: Type<unknown>): ComponentRef<unknown> {
    // Binds every declared output, whether or not the column listens to it, since a reused cell
    // may later serve a column that does.
    const bindings = reflectComponentType(type)?.outputs.map(({ templateName }) =>
      outputBinding(templateName, (value) => this.forward(templateName, value)),
    );
    if (this.tableCell().name === checkboxCellName) {
      // Put in front because listeners run in the order of their bindings.
      bindings?.unshift(
        outputBinding<CheckboxToggleEvent>('checkboxToggle', (event) => this.checkboxToggle.emit(event)),
      );
    }
    return this.container.createComponent(type, { bindings });
  }

  private forward(outputName: string, value: unknown): void {
    const listener = memberOf(this.tableCell().output, outputName);
    // The row is read at the time of the event, so a reused cell reports the row it shows now, not
    // the one it was created for.
    if (typeof listener === 'function') listener(value, this.row());
  }
}
