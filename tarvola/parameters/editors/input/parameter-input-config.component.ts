import { ChangeDetectionStrategy, Component, computed } from '@angular/core';
import { MatInputModule } from '@angular/material/input';
import { ParameterEditorActionsComponent } from '../actions/parameter-editor-actions.component';
import { ParameterEditor } from '../parameter-editor';
import { isFrequency, shownBounds, shownNumber, typedNumber } from './shown-number';

/** One field, for every value type without an editor of its own. Frequencies are typed in megahertz. */
@Component({
  selector: 'quillmark-parameter-input-config',
  imports: [MatInputModule, ParameterEditorActionsComponent],
  templateUrl: './parameter-input-config.component.html',
  styleUrl: '../editor.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ParameterInputConfigComponent extends ParameterEditor {
  protected readonly isFrequency = computed(() => isFrequency(this.parameter()));
  protected readonly isNumeric = computed(() => this.parameter()?.value === 'UNSIGNED_INT');
  protected readonly unit = computed(() => (this.isFrequency() ? 'MHz' : this.parameter()?.unit));
  protected readonly step = computed(() => (this.isFrequency() ? 0.001 : 1));
  protected readonly text = this.fieldState(() => shownNumber(this.value() ?? '', this.parameter()));

  /** They only guide the field's arrows; nothing is clamped. */
  protected readonly bounds = computed(() => {
    const config = this.config();
    return config ? shownBounds(config) : {};
  });

  protected commit(field: HTMLInputElement): void {
    // A number field gives no value for "15-", which must not count as emptied.
    if (field.validity.badInput) {
      // Chromium leaves the typed text where the value is empty already.
      field.value = '0';
      field.value = this.text();
    }
    const text = field.value;
    this.text.set(text);
    this.emit(this.isNumeric() || this.isFrequency() ? typedNumber(text, this.parameter()) : text);
  }

  /** Emptying the field is an edit too. */
  protected override hasValueToUndo(): boolean {
    return this.value() != null;
  }

  protected override clear(): void {
    this.text.set('');
  }
}
