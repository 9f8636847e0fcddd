/*
 * Draws linked items as chips: just the first while collapsed, the whole list beside a text field
 * with suggestions while expanded. The outputs are requests, and the chips and the open state
 * change when the host passes new inputs. Typed text ends on key down for Enter and comma, or on
 * key up where a blank ends it. The field is emptied before the text is emitted, so a listener can
 * put back a remainder with `restoreText` during the same call.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  ElementRef,
  input,
  linkedSignal,
  output,
  type OutputEmitterRef,
  viewChild,
} from '@angular/core';
import { FormControl, type ValidatorFn } from '@angular/forms';
import { MatAutocompleteModule, MatAutocompleteTrigger } from '@angular/material/autocomplete';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { containing } from '#web/shared/format/containing';

export interface ChipsCellItem<Data> {
  id: unknown;
  label: string | undefined;
  /** Shown when the chip reads differently. */
  tooltip: string | undefined;
  data: Data;
}

export interface ChipsCellOption<Data> {
  /** Tells options of the same label apart. */
  value: string;
  label: string;
  data: Data;
}

/** The row has grown by then, so the suggestions open in the right place. */
const focusDelay = 400;

/**
 * The three dots count towards the limit: at 12, 'Northern valley pack' keeps 9 characters and
 * becomes 'Northern ...'. A limit of 0 or undefined means no cut, and a limit below 3 still gives
 * the three dots.
 */
function shorten(label: string, limit: number | undefined): string {
  return limit && limit > 0 && label.length > limit ? `${label.slice(0, Math.max(limit - 3, 0))}...` : label;
}

/** A list of linked things that opens into an editor. The host owns the list and whether it is open. */
@Component({
  selector: 'table-chips-cell',
  imports: [MatAutocompleteModule, MatIconModule, MatTooltipModule],
  templateUrl: './chips-cell.component.html',
  styleUrls: ['../../shared/cell.scss', './chips-cell.component.scss'],
  host: { '[class.compact]': 'isCompactModeActivated()', '[class.expanded]': 'showMore()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ChipsCellComponent<ChipData, OptionData> {
  readonly items = input<readonly ChipsCellItem<ChipData>[]>([]);
  readonly options = input<readonly ChipsCellOption<OptionData>[]>([]);
  readonly showMore = input(false);
  readonly isCompactModeActivated = input(false);
  readonly canExpand = input(true);
  readonly canEdit = input(true);
  readonly showAddButton = input(true);
  readonly overflowTooltip = input('');
  readonly placeholder = input('');
  readonly ariaLabel = input('');
  /** They only decide whether the Add button is enabled. */
  readonly validators = input<readonly ValidatorFn[]>([]);
  readonly collapsedMaxLength = input<number | undefined>(12);
  readonly expandedMaxLength = input<number>();
  /** Off where a blank is ordinary text; `keyUp` is then never emitted. */
  readonly spaceEndsText = input(true);

  readonly add = output<string>();
  readonly keyUp = output<string>();
  readonly selected = output<OptionData>();
  readonly remove = output<ChipData>();
  readonly chipClick = output<ChipData>();
  readonly toggleShowMore = output<boolean>();

  private readonly field = viewChild<ElementRef<HTMLInputElement>>('field');
  private readonly trigger = viewChild(MatAutocompleteTrigger);
  private endedText = '';

  /**
   * Starts afresh whenever `showMore` changes, so text left in a closed editor does not come back
   * on reopening.
   */
  protected readonly text = linkedSignal({ source: this.showMore, computation: () => '' });
  protected readonly filteredOptions = computed(() => {
    const matches = containing(this.text());
    return this.options().filter(({ label }) => matches(label));
  });

  /**
   * The validators see the trimmed text in a throwaway control, so blanks at the ends cannot fail
   * a pattern.
   */
  protected readonly canAdd = computed(() => {
    const text = this.text().trim();
    return text !== '' && new FormControl(text, [...this.validators()]).valid;
  });

  /**
   * The spread keeps `data`, so shortening affects the display alone. An uncut 'Alone' equals its
   * tooltip and loses it; a cut label differs and keeps the full text.
   */
  protected readonly chips = computed(() => {
    const limit = this.showMore() ? this.expandedMaxLength() : this.collapsedMaxLength();
    return (this.showMore() ? this.items() : this.items().slice(0, 1)).map((item) => {
      const label = shorten(item.label ?? '', limit);
      return { ...item, label, tooltip: label === item.tooltip ? '' : item.tooltip };
    });
  });

  /** Lets a listener of `add` or `keyUp` hand back what it could not use: by default all, as it was typed. */
  restoreText(text = this.endedText): void {
    this.setText(text);
  }

  protected expand(): void {
    if (!this.canExpand()) return;
    this.toggleShowMore.emit(true);
    // The host may have refused to open, or have closed the editor again within the delay; then
    // there is no field to focus.
    setTimeout(() => this.field()?.nativeElement.focus(), focusDelay);
  }

  protected collapse(event: Event): void {
    event.stopPropagation();
    this.trigger()?.closePanel();
    this.toggleShowMore.emit(false);
  }

  protected onKeyDown(event: KeyboardEvent): void {
    // With a suggestion highlighted, Enter is left to the autocomplete, which picks it. Keys
    // pressed while an input method is composing are ignored, since Enter may merely confirm the
    // composition.
    const choosesSuggestion = this.trigger()?.panelOpen && this.trigger()?.activeOption;
    if (!event.isComposing && (event.key === ',' || (event.key === 'Enter' && !choosesSuggestion))) {
      event.preventDefault();
      this.endText(this.add);
    }
  }

  protected onKeyUp({ code }: KeyboardEvent): void {
    // After Enter or comma the key down has usually emptied the field already, and nothing more is
    // emitted. If a listener put text back, that remainder goes out through `keyUp`.
    if (this.spaceEndsText() && ['Enter', 'Space', 'Comma'].includes(code)) {
      this.endText(this.keyUp);
      this.trigger()?.closePanel();
    }
  }

  protected choose(option: ChipsCellOption<OptionData>): void {
    this.setText('');
    this.selected.emit(option.data);
  }

  protected endText(target: OutputEmitterRef<string>): void {
    // The order matters: clearing after the emit would wipe what a listener restores. Text of
    // blanks alone is cleared without an emit.
    this.endedText = this.text();
    this.setText('');
    if (this.endedText.trim()) target.emit(this.endedText.trim());
  }

  private setText(text: string): void {
    this.text.set(text);
    // Setting a signal to the value it already holds notifies nobody, so the field is written
    // directly as well.
    const field = this.field()?.nativeElement;
    if (field) field.value = text;
  }
}
