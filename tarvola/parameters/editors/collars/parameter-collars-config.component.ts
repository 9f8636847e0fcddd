/*
 * Edits a list of ids that is kept as comma-separated text. The texts of the user and of the
 * factory are parsed into numbers; adding or removing an id updates the user's list and emits it
 * as text again. What is still being typed lives only in the input element, so the code empties
 * that element itself.
 */
import { COMMA, ENTER } from '@angular/cdk/keycodes';
import { ChangeDetectionStrategy, Component, computed, effect, type ElementRef, input, viewChild } from '@angular/core';
import { MatChipsModule } from '@angular/material/chips';
import { MatFormFieldModule } from '@angular/material/form-field';
import { MatIconModule } from '@angular/material/icon';
import { ParameterEditorActionsComponent } from '../actions/parameter-editor-actions.component';
import { ParameterEditor } from '../parameter-editor';

/** The whole numbers with which the pieces of the text begin: 12 in "12x", but none in "-5" or "1.5". */
const idsOf = (text = '') => text.split(/[,;\s]+/).flatMap((piece) => /^\d+(?!\.?\d)/.exec(piece)?.map(Number) ?? []);

/** A list of collar ids. The factory's list shows, dimmed, while the user has none. */
@Component({
  selector: 'quillmark-parameter-collars-config',
  imports: [MatChipsModule, MatFormFieldModule, MatIconModule, ParameterEditorActionsComponent],
  templateUrl: './parameter-collars-config.component.html',
  styleUrl: '../editor.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ParameterCollarsConfigComponent extends ParameterEditor {
  readonly userValue = input<string>();
  readonly factoryValue = input<string>();

  protected readonly separatorKeys = [ENTER, COMMA];
  protected readonly ids = this.fieldState(() => idsOf(this.userValue()));
  protected readonly factoryIds = computed(() => idsOf(this.factoryValue()));

  private readonly field = viewChild<ElementRef<HTMLInputElement>>('field');

  constructor() {
    super();
    // Half-typed text is no part of ids, so resetting ids alone would leave it in the field.
    // Reading discards here makes the effect run again at each discard.
    effect(() => {
      this.discards();
      this.emptyField();
    });
  }

  /** The text stays in the field when none of its ids is new. */
  protected add(text: string): void {
    const known = [...this.ids(), ...this.factoryIds()];
    const added = [...new Set(idsOf(text))].filter((id) => id > 0 && !known.includes(id));
    if (added.length === 0) return;
    this.emptyField();
    this.change([...this.ids(), ...added]);
  }

  protected remove(id: number): void {
    this.change(this.ids().filter((other) => other !== id));
  }

  /**
   * Text without a comma, such as 0, is emptied; 0,x stays.
   */
  protected dropRefusedId(text: string): void {
    if (!text.includes(',')) this.emptyField();
  }

  protected override hasValue(): boolean {
    return Boolean(this.userValue() || this.factoryValue());
  }

  protected override clear(): void {
    this.emptyField();
    this.ids.set([]);
  }

  private change(ids: number[]): void {
    this.ids.set(ids);
    // Joining an empty list gives an empty text, which is emitted as undefined: no value of the
    // user, rather than an empty one.
    this.emit(ids.join() || undefined);
  }

  private emptyField(): void {
    const field = this.field()?.nativeElement;
    if (field) field.value = '';
  }
}
