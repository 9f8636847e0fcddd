import { computed, Directive, input, linkedSignal, output, signal, type WritableSignal } from '@angular/core';
import type { ParameterConfigDto, ParameterDto } from '#common/records/catalogue/parameter';
import type { EditorAction } from './actions/parameter-editor-actions.component';

/** A parameter together with how the device type uses it, where that is known. */
export interface EditorConfig extends Partial<ParameterConfigDto> {
  parameter: ParameterDto;
}

export interface ParameterChange {
  config: EditorConfig;
  /** No value asks to withdraw the edited value. That is not the same as the empty text. */
  value?: string;
}

/**
 * What all editors share. An editor shows the value it is given and emits each edit as a new value text;
 * its host records the edit and passes the result back in.
 */
@Directive()
export abstract class ParameterEditor {
  readonly config = input<EditorConfig>();
  readonly value = input<string>();
  readonly disabled = input(false);
  readonly readonly = input(false);
  readonly resetToFactoryTooltip = input('');
  readonly hasClose = input(false);
  readonly hideLabel = input(false);
  readonly showInfo = input(true);
  readonly hasDelete = input(true);
  readonly hasUndo = input(false);
  readonly showReset = input(false);

  readonly parameterChange = output<ParameterChange>();
  readonly parameterUndo = output<EditorConfig>();
  readonly resetToFactory = output<EditorConfig>();
  readonly configClose = output();

  protected readonly parameter = computed(() => this.config()?.parameter);
  protected readonly title = computed(() =>
    [this.parameter()?.subcategory, this.name()].filter((part) => part).join(' / '),
  );

  /** Counts up whenever the user drops the edit, and what is half-entered with it. */
  protected readonly discards = signal(0);

  protected readonly actions = computed(() => {
    const description = this.showInfo() && this.parameter()?.description;
    const actions: EditorAction[] = description ? [{ icon: 'info_outline', tooltip: description }] : [];
    if (this.disabled()) return actions;

    const discard = { icon: 'close', tooltip: 'Discard changes', color: 'warn' };
    if (!this.readonly() && this.hasDelete() && this.hasValue()) {
      actions.push({ ...discard, run: () => this.delete() });
    }
    if (!this.readonly() && this.hasUndo() && this.hasValueToUndo()) {
      actions.push({ ...discard, run: () => this.revert(this.parameterUndo) });
    }
    if (this.hasClose()) {
      actions.push({ icon: 'close', tooltip: 'Close', run: () => this.configClose.emit() });
    }
    if (this.showReset()) {
      const tooltip = this.resetToFactoryTooltip();
      actions.push({ icon: 'replay', tooltip, color: 'warn', run: () => this.revert(this.resetToFactory) });
    }
    return actions;
  });

  protected name(): string | undefined {
    return this.parameter()?.name;
  }

  protected hasValue(): boolean {
    return Boolean(this.value());
  }

  protected hasValueToUndo(): boolean {
    return this.hasValue();
  }

  /** Empties the fields that the editor holds itself. */
  protected abstract clear(): void;

  /**
   * The state of fields: edits write to it, and it is read afresh when its inputs change. That also happens when an
   * edit is dropped, because the value that comes back then can be the same as before.
   */
  protected fieldState<State>(read: () => State): WritableSignal<State> {
    return linkedSignal(() => {
      this.discards();
      return read();
    });
  }

  protected emit(value: string | undefined): void {
    const config = this.config();
    if (config) this.parameterChange.emit({ config, value });
  }

  /** Takes the value of the user back. The fields show the one that is left, even if they began with it. */
  protected withdraw(): void {
    this.discards.update((count) => count + 1);
    this.emit(undefined);
  }

  /** Holds a number within the device type's bounds, where it has any. */
  protected clamp(value: number): number {
    const [minimum, maximum] = [this.config()?.parsedMin, this.config()?.parsedMax].map(wholeNumber);
    return Math.max(Math.min(value, maximum ?? Infinity), minimum ?? -Infinity);
  }

  private delete(): void {
    this.clear();
    this.emit(undefined);
  }

  private revert(request: { emit(config: EditorConfig): void }): void {
    const config = this.config();
    this.discards.update((count) => count + 1);
    if (config) request.emit(config);
  }
}

/** The number that the text begins with. */
export function wholeNumber(text: string | null | undefined): number | undefined {
  const value = parseInt(text ?? '', 10);
  return Number.isNaN(value) ? undefined : value;
}
