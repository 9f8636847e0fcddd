/*
 * Carries the editing cycle shared by the text cells: startEditing() copies the value into a
 * draft, onKeyDown() cancels or goes on to onEnter(), and submit() emits the draft and closes the
 * editor. Subclasses override the hooks at the end to change single steps.
 */
import { afterRenderEffect, computed, Directive, ElementRef, input, output, signal, viewChild } from '@angular/core';
import { Translator } from '#web/shared/format/translator';

/** A text that is edited in place. The cell never changes its value: it shows what the column supplies. */
@Directive()
export abstract class EditableTextCell {
  readonly value = input<string | null>();
  readonly editable = input<boolean>();
  readonly placeholder = input<string>();
  readonly emptySymbol = input<string>();
  /** How many characters are shown. */
  readonly trim = input<number>();

  readonly valueChange = output<string>();

  protected readonly isEditing = signal(false);
  protected readonly draft = signal('');
  private readonly field = viewChild<ElementRef<HTMLElement>>('field');

  protected readonly displayValue = computed(() => {
    // A limit of 0 or none shows the full text.
    const value = this.value() ?? '';
    const limit = this.trim();
    return limit && value.length > limit ? Translator.trimString(value, limit) : value;
  });

  constructor() {
    // Runs again when the field appears in the view, which gives it the focus as soon as editing
    // starts.
    afterRenderEffect(() => this.field()?.nativeElement.focus());
  }

  protected startEditing(event: Event): void {
    event.stopPropagation();
    // Starting from the value again discards a draft that was left with Escape.
    this.draft.set(this.value() ?? '');
    this.isEditing.set(true);
  }

  /**
   * Enter pressed during input composition only confirms the composed characters, so it must not
   * submit.
   */
  protected onKeyDown(event: KeyboardEvent, submitsOnEnter: boolean): void {
    if (event.key === 'Escape') {
      event.stopPropagation();
      this.isEditing.set(false);
    } else if (event.key === 'Enter' && submitsOnEnter && !event.isComposing) {
      event.stopPropagation();
      this.onEnter();
    }
  }

  protected onEnter(): void {
    this.submit();
  }

  protected submit(text = this.draft()): void {
    this.valueChange.emit(text);
    this.isEditing.set(false);
  }

  protected isMultiline(): boolean {
    return false;
  }

  protected suggestions(): readonly string[] {
    return [];
  }
}
