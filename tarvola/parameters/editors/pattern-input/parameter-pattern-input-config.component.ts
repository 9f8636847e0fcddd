import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { MatInputModule } from '@angular/material/input';
import { MatSelectModule } from '@angular/material/select';
import { clamp } from '#common/clamp';
import { PERIOD_STEP } from '#common/parameters/value-types';
import { ParameterEditorActionsComponent } from '../actions/parameter-editor-actions.component';
import { codingOptions } from '../coding-options';
import { ParameterEditor } from '../parameter-editor';

interface LengthField {
  label: string;
  /** Its place in the value text and among the byte ranges. */
  index: number;
  /** Milliseconds in one stored step. */
  step: number;
  min?: number;
  max?: number;
}

const PULSE_TYPE = 0;
const lengthFields: LengthField[] = [
  { label: 'Pulse Length', index: 1, step: 1 },
  { label: 'Period Length', index: 2, step: PERIOD_STEP },
];

/** The pulse pattern of a beacon: pulse type, pulse length and period length. */
@Component({
  selector: 'quillmark-parameter-pattern-input-config',
  imports: [MatInputModule, MatSelectModule, ParameterEditorActionsComponent],
  templateUrl: './parameter-pattern-input-config.component.html',
  styleUrl: '../editor.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ParameterPatternInputConfigComponent extends ParameterEditor {
  readonly patterns = input<Record<string, string>>();

  protected readonly options = computed(() => codingOptions(this.patterns()));

  /** The byte ranges count stored steps, the fields milliseconds. */
  protected readonly lengthFields = computed(() => {
    const ranges = this.parameter()?.validValueRange?.bytewise?.split(';') ?? [];
    return lengthFields.map((field): LengthField => {
      const [, first, last = first] = /^(\d+)(?:\.\.(\d+))?$/.exec(ranges.at(field.index)?.trim() ?? '') ?? [];
      return first ? { ...field, min: Number(first) * field.step, max: Number(last) * field.step } : field;
    });
  });

  protected readonly parts = this.fieldState(() => {
    const given = this.value()?.split(',') ?? [];
    return [0, 1, 2].map((index) => given.at(index) ?? '');
  });

  protected chooseType(key: string): void {
    this.edit(PULSE_TYPE, key);
  }

  /** A bound of 0 is no bound. */
  protected commit({ index, min, max }: LengthField, field: HTMLInputElement): void {
    if (field.value) {
      field.value = String(clamp(Number(field.value), min || -Infinity, max || Infinity));
    }
    this.edit(index, field.value);
  }

  protected override clear(): void {
    this.parts.set(['', '', '']);
  }

  /** A pattern that lacks a part is an edit like any other. It is refused as long as it does. */
  private edit(index: number, text: string): void {
    this.parts.update((parts) => parts.with(index, text));
    if (this.parts().some(Boolean)) this.emit(this.parts().join());
    else this.withdraw();
  }
}
