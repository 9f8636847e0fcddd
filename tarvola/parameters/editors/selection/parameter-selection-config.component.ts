/*
 * Lets the user pick one key out of a parameter's coded values. A pick goes into the local key
 * first and then out to the host as a change; when the host passes a different value back in, the
 * key is read from it again.
 */
import { ChangeDetectionStrategy, Component, computed } from '@angular/core';
import { MatSelectModule } from '@angular/material/select';
import { ParameterEditorActionsComponent } from '../actions/parameter-editor-actions.component';
import { codingOptions } from '../coding-options';
import { ParameterEditor } from '../parameter-editor';

@Component({
  selector: 'quillmark-parameter-selection-config',
  imports: [MatSelectModule, ParameterEditorActionsComponent],
  templateUrl: './parameter-selection-config.component.html',
  styleUrl: '../editor.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ParameterSelectionConfigComponent extends ParameterEditor {
  protected readonly unit = computed(() => this.parameter()?.unit);
  /**
   * The range in the config wins. The parameter's own range counts only where the config has null
   * or undefined.
   */
  protected readonly options = computed(() =>
    codingOptions(this.parameter()?.enumCoding, this.config()?.validValueRange ?? this.parameter()?.validValueRange),
  );
  protected readonly key = this.fieldState(() => this.value());

  protected choose(key: string): void {
    this.key.set(key);
    this.emit(key);
  }

  protected override clear(): void {
    this.key.set(undefined);
  }
}
