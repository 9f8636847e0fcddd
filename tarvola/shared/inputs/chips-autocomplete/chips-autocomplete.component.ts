/*
 * Typed text becomes either a wish to add a new entry or a pick from the suggestions, and a chip's
 * removal passes through an optional confirmation. The `text` signal holds what is being typed:
 * `onInput` fills it, `suggestions` filters by it, and `endEntry` and `pick` empty it through
 * `clear`. The chosen items belong to the caller, so an item leaves the suggestions once the
 * caller has passed it back in `selectedItems`.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  output,
  signal,
  viewChild,
  Output,
} from '@angular/core';
import { MatAutocompleteModule, MatAutocompleteTrigger } from '@angular/material/autocomplete';
import { MatButtonModule } from '@angular/material/button';
import { MatChipsModule } from '@angular/material/chips';
import { MatIconModule } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { MatTooltipModule } from '@angular/material/tooltip';
import { AnswerOutput } from '../../dialog/answer-output';
import { DialogService } from '../../dialog/dialog.service';
import { ConfirmationDialogComponent } from '../../dialogs/confirmation-dialog/confirmation-dialog.component';
import { containing } from '../../format/containing';

export interface ChipItem {
  /**
   * The name is what typing is matched against, while `value` alone decides whether two items are
   * the same.
   */
  name: string;
  value: string | number;
}

/** Edits a set of named values. It only reports wishes; the caller changes `selectedItems`. */
@Component({
  selector: 'quillmark-chips-autocomplete',
  imports: [MatAutocompleteModule, MatButtonModule, MatChipsModule, MatIconModule, MatInputModule, MatTooltipModule],
  templateUrl: './chips-autocomplete.component.html',
  styleUrl: './chips-autocomplete.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ChipsAutocompleteComponent<Item extends ChipItem = ChipItem> {
  readonly selectedItems = input<readonly Item[]>([]);
  readonly items = input<readonly Item[]>([]);
  readonly label = input('');
  readonly isDisabled = input(false, { transform: booleanAttribute });
  readonly tooltip = input<string>();
  readonly enableAdd = input(true, { transform: booleanAttribute });
  readonly enableConfirmationOnRemove = input(true, { transform: booleanAttribute });

  readonly addItem = output<string>();
  readonly selectItem = output<Item>();
  @Output() readonly deleteItem = new AnswerOutput<Item>();
  readonly textChange = output<string>();

  protected readonly text = signal('');

  /**
   * Chosen items are compared by `value` in a Set, so 1 and '1' count as different. With Alpha,
   * Alps and Beta on offer and Alpha chosen, typing "AL" leaves Alps.
   */
  protected readonly suggestions = computed(() => {
    const matches = containing(this.text());
    const selected = new Set(this.selectedItems().map((item) => item.value));
    return this.items().filter((item) => !selected.has(item.value) && matches(item.name));
  });

  private readonly dialogService = inject(DialogService);
  private readonly box = viewChild<ElementRef<HTMLInputElement>>('box');
  private readonly trigger = viewChild(MatAutocompleteTrigger);

  focusInput(): void {
    // The timeout lets the current event finish before the focus moves. Without a rendered box the
    // call does nothing.
    setTimeout(() => this.box()?.nativeElement.focus());
  }

  protected onInput(text: string): void {
    this.text.set(text);
    this.textChange.emit(text);
  }

  protected onKeydown(event: KeyboardEvent): void {
    // Enter belongs to the autocomplete when another handler has already taken the key or an open
    // panel has an active option. A comma ends the entry even then.
    const picksSuggestion = event.defaultPrevented || (this.trigger()?.panelOpen && this.trigger()?.activeOption);
    if (event.key === ',' || (event.key === 'Enter' && !picksSuggestion)) {
      event.preventDefault();
      this.endEntry();
    }
  }

  protected endEntry(): void {
    const entry = this.text().trim();
    // A blank entry, or any entry while adding is switched off, stays in the box and reports
    // nothing; " abc " is reported as "abc".
    if (this.enableAdd() && entry) {
      this.addItem.emit(entry);
      this.clear();
    }
  }

  protected pick(item: Item): void {
    // An option with the empty text as its value empties the box without being reported as a
    // choice.
    if (item.value !== '') {
      this.selectItem.emit(item);
    }
    this.clear();
  }

  protected remove(item: Item): void {
    if (this.enableConfirmationOnRemove()) {
      // Here the item is reported from the dialog's callback, not before this method returns.
      this.dialogService.open(ConfirmationDialogComponent, {
        afterConfirm: () => this.deleteItem.emit(item),
      });
    } else {
      this.deleteItem.emit(item);
    }
  }

  private clear(): void {
    // Signal and element must be emptied together: the suggestions follow the signal, while the
    // user sees the element's value. `textChange` is not raised here.
    this.text.set('');
    const box = this.box();
    if (box) {
      box.nativeElement.value = '';
    }
  }
}
