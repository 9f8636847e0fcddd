/*
 * Shows the chosen entries as chips and offers the remaining ones that match the typed text.
 * Picking or removing changes the local chips at once and then tells the parent through an output.
 * The parent's list stays the source: a new value of it replaces the local chips. Focusing from
 * outside marks the field as used first and opens the panel after the next drawing.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  type ElementRef,
  input,
  linkedSignal,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { MatAutocompleteModule, MatAutocompleteTrigger } from '@angular/material/autocomplete';
import { MatChipsModule } from '@angular/material/chips';
import { MatIconModule } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { MatTooltipModule } from '@angular/material/tooltip';
import { afterDrawing } from '../after-drawing';
import type { FilterItem } from '../filter-item';

/**
 * Applied after the search, so an entry beyond this limit can still be found by typing more of its
 * text.
 */
const maxOfferedEntries = 2000;

/** Chips, with a searchable list of entries to add. */
@Component({
  selector: 'quillmark-chips-filter',
  imports: [MatAutocompleteModule, MatChipsModule, MatIconModule, MatInputModule, MatTooltipModule],
  templateUrl: './chips-filter.component.html',
  styleUrl: './chips-filter.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ChipsFilterComponent<Item = unknown> {
  readonly items = input<readonly FilterItem<Item>[]>([]);
  readonly defaultSelectedItems = input<readonly FilterItem<Item>[] | undefined>([]);
  readonly allowSelectionMultipleTimes = input(false);
  /** Shows `label` as a caption on the border. */
  readonly outlined = input(false);
  readonly label = input('');
  readonly disabled = input(false);

  readonly selectItem = output<FilterItem<Item>>();
  readonly deleteItem = output<{ item: FilterItem<Item>; index: number }>();

  /**
   * A linked signal can be written locally, yet starts over from the input whenever that changes.
   * A parent that keeps the selection therefore has to take up the emitted changes.
   */
  protected readonly chips = linkedSignal(() => this.defaultSelectedItems() ?? []);
  protected readonly text = signal('');

  protected readonly offered = computed(() => {
    const text = this.text().toLowerCase();
    // Entries count as taken by label, so two different items with the same label cannot both be
    // chosen unless repeats are allowed.
    const taken = new Set(this.allowSelectionMultipleTimes() ? [] : this.chips().map(({ label }) => label));
    // An empty search text is contained in every label, so the whole list is offered before typing
    // begins.
    const contains = (part: string | undefined) => part?.toLowerCase().includes(text);
    return this.items()
      .filter(({ label, additionalInfo }) => !taken.has(label) && (contains(label) || contains(additionalInfo)))
      .slice(0, maxOfferedEntries);
  });

  /** Thousands of options are built only once the user turns to the field. */
  protected readonly wasFocused = signal(false);
  protected readonly noText = () => '';

  private readonly field = viewChild<ElementRef<HTMLInputElement>>('field');
  private readonly trigger = viewChild(MatAutocompleteTrigger);
  private readonly afterDrawing = afterDrawing();

  focusInput(): void {
    // Has to be set before the wait, so that the drawing in between can build the options the
    // panel will show.
    this.wasFocused.set(true);
    this.afterDrawing(() => {
      this.field()?.nativeElement.focus();
      this.trigger()?.openPanel();
    });
  }

  protected pick(entry: FilterItem<Item>): void {
    this.chips.update((chips) => [...chips, entry]);
    // Emptying the search brings back the full offer for the next pick.
    this.text.set('');
    this.selectItem.emit(entry);
  }

  protected remove(item: FilterItem<Item>, index: number): void {
    // Removes by position, because with repeated selection the same entry may appear more than
    // once.
    this.chips.update((chips) => chips.toSpliced(index, 1));
    this.deleteItem.emit({ item, index });
  }
}
