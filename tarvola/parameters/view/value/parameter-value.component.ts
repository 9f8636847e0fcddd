/*
 * Shows a parameter as formatted text, or creates its editor at run time inside an outlet. The
 * editor's inputs are bound to signals of this component, so new values reach an open editor
 * without creating it again. Edits come back through its outputs and are passed on to the host;
 * nothing is stored here, so an edit shows up once the host hands in an updated parameterWithData.
 */
import {
  type Binding,
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  inputBinding,
  output,
  outputBinding,
  untracked,
  viewChild,
  ViewContainerRef,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { isAlwaysConfigured } from '#common/parameters/value-types';
import type {
  ParameterConfigDto,
  ParameterDataEntry,
  ParameterDto,
  SubsystemDto,
} from '#common/records/catalogue/parameter';
import { ParameterFormatService } from '../../display/parameter-format.service';
import type { ParameterWithData } from '../../display/parameter-with-data';
import type { EditorConfig, ParameterChange } from '../../editors/parameter-editor';
import { type EditorChoice, editorFor, type OwnInput } from './editor-choice';
import { shortened } from './shortened';
import { validationMessage } from './validation-message';

/** One parameter's value: as text, or in the editor of its value type. Recording edits is up to the host. */
@Component({
  selector: 'quillmark-parameter-value',
  imports: [MatButtonModule, MatIconModule, MatTooltipModule],
  templateUrl: './parameter-value.component.html',
  styleUrl: './parameter-value.component.scss',
  host: { '[class.editing]': 'isEditing()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ParameterValueComponent {
  readonly parameterWithData = input<ParameterWithData>();
  readonly deviceTypeParameterConfigWithAvailableList = input<readonly ParameterConfigDto[] | null>();
  /** The parameter whose codings name the pulse types of a beacon. */
  readonly presetPatternParameter = input<ParameterDto | null>();
  readonly subsystems = input<readonly SubsystemDto[] | null>();
  readonly isEditable = input(false);
  /** The editor then shows only while `isEdit` is set, which the button asks for. */
  readonly showEditButton = input(false);
  readonly isEdit = input(false);
  readonly showFactory = input(true);
  readonly showOnlyFactoryLabel = input(false);
  readonly hideLabel = input(false);
  readonly showInfo = input(true);
  /**
   * Also tells an emptied field from a missing value: with it, an empty user value stays empty;
   * without it, the factory value is shown.
   */
  readonly hasUndo = input(false);
  readonly showReset = input(false);
  readonly disabled = input(false);

  readonly changeParameterData = output<ParameterDataEntry>();
  readonly parameterUndo = output<EditorConfig>();
  readonly resetToFactory = output<EditorConfig>();
  /**
   * A request, since isEdit belongs to the host: the editor stays open until the host changes that
   * input.
   */
  readonly changeEdit = output<boolean>();

  private readonly format = inject(ParameterFormatService);
  private readonly outlet = viewChild.required('outlet', { read: ViewContainerRef });

  private readonly parameter = computed(() => this.parameterWithData()?.parameter);
  private readonly userValue = computed(() => this.parameterWithData()?.user?.data);
  private readonly factoryValue = computed(() => this.parameterWithData()?.factory?.data);
  /** An emptied field is sent as the empty text, so it must not look like a return to the factory value. */
  private readonly currentValue = computed(() =>
    this.hasUndo() && this.userValue() === '' ? '' : this.userValue() || this.factoryValue() || '',
  );
  private readonly deviceTypeConfig = computed(() =>
    this.deviceTypeParameterConfigWithAvailableList()?.find(({ parameterId }) => parameterId === this.parameter()?.id),
  );
  /**
   * The parameter is spread in last and wins over a field of that name in the device type's
   * config. If there is no such config, the parameter stands alone.
   */
  private readonly config = computed((): EditorConfig | undefined => {
    const parameter = this.parameter();
    return parameter && { ...this.deviceTypeConfig(), parameter };
  });

  protected readonly isEditing = computed(() => this.isEditable() && (this.isEdit() || !this.showEditButton()));
  /**
   * The same value type yields the very same choice object, so a new row after a keystroke does
   * not count as a change here. A fresh object each time would make the effect below rebuild the
   * editor while the user is typing.
   */
  private readonly editor = computed(() => {
    const parameter = this.parameter();
    return parameter && this.isEditing() ? editorFor(parameter) : undefined;
  });

  protected readonly readOnlyFormat = computed(() => {
    const row = this.parameterWithData();
    if (!row) return shortened('');
    const patterns = this.presetPatternParameter();
    return shortened(
      this.format.getReadOnlyFormat(row, patterns, this.showFactory(), this.showOnlyFactoryLabel(), this.subsystems()),
    );
  });

  /**
   * Judges the user entry even when its data is empty or gone, and turns to the factory entry just
   * where there is no user entry.
   */
  protected readonly errorMessage = computed(() => {
    const [row, config] = [this.parameterWithData(), this.config()];
    return config && validationMessage(row?.user ?? row?.factory, config, this.subsystems() ?? []);
  });

  /** A value that a device cannot be without is not withdrawn: the factory's is entered in its place. */
  private readonly isAlwaysSet = computed(() => isAlwaysConfigured(this.parameter()?.value));
  /**
   * A value that must be set can be reset only if there is a factory value to enter.
   */
  private readonly canReset = computed(() => this.showReset() && (!this.isAlwaysSet() || !!this.factoryValue()));
  private readonly resetToFactoryTooltip = computed(() => {
    const row = this.parameterWithData();
    const factoryText = row && this.format.getFormattedData(row.factory, row.parameter, this.presetPatternParameter());
    return factoryText ? `Reset to factory value: ${factoryText}` : 'Reset to factory value';
  });

  constructor() {
    // The outlet and the choice are read outside untracked, so they alone rerun this. Signals read
    // while the editor is being created must not, or a mere value change would replace it.
    // Clearing first removes the former editor, also when text takes its place.
    effect(() => {
      const [outlet, editor] = [this.outlet(), this.editor()];
      untracked(() => {
        outlet.clear();
        if (editor) outlet.createComponent(editor.component, { bindings: this.bindingsOf(editor) });
      });
    });
  }

  /**
   * Takes the parameter from the editor's own report, so the entry carries the id that the edit
   * was made for.
   */
  private onParameterChange({ config: { parameter }, value }: ParameterChange): void {
    this.changeParameterData.emit({
      parameterId: parameter.id,
      data: value,
      isUserData: parameter.isAvailableAsUserParameter,
    });
  }

  private bindingsOf({ ownInputs = [] }: EditorChoice): Binding[] {
    // Functions, not values: the bindings call them again on later changes. The Record type
    // demands a source for every name in OwnInput.
    const ownValues: Record<OwnInput, () => unknown> = {
      userValue: this.userValue,
      factoryValue: this.factoryValue,
      patterns: () => this.presetPatternParameter()?.enumCoding,
      subsystems: this.subsystems,
    };
    // An editor is disabled by the host or by a parameter that cannot be written, so such a
    // parameter can be listed and still not be edited. On a reset, a type that must have a value
    // reports the factory's as an ordinary change, for example 3 for a signed number; for other
    // types the host decides what the reset records. Closing merely asks the host to end editing.
    return [
      ...ownInputs.map((name) => inputBinding(name, ownValues[name])),
      inputBinding('config', this.config),
      inputBinding('value', this.currentValue),
      inputBinding('disabled', () => this.disabled() || !this.parameter()?.write),
      inputBinding('resetToFactoryTooltip', this.resetToFactoryTooltip),
      inputBinding('hasClose', this.showEditButton),
      inputBinding('hasDelete', () => false),
      inputBinding('hideLabel', this.hideLabel),
      inputBinding('showInfo', this.showInfo),
      inputBinding('hasUndo', this.hasUndo),
      inputBinding('showReset', this.canReset),
      outputBinding<ParameterChange>('parameterChange', (change) => this.onParameterChange(change)),
      outputBinding<EditorConfig>('parameterUndo', (config) => this.parameterUndo.emit(config)),
      outputBinding<EditorConfig>('resetToFactory', (config) =>
        this.isAlwaysSet()
          ? this.onParameterChange({ config, value: this.factoryValue() })
          : this.resetToFactory.emit(config),
      ),
      outputBinding('configClose', () => this.changeEdit.emit(false)),
    ];
  }
}
