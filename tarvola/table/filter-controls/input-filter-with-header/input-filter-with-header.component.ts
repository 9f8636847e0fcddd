/*
 * Shows a text that follows the filter's value, converts typed text back into a value, and writes
 * that value to the model only on confirmation. filterValue feeds text, text feeds typedValue
 * through the caller's converter, and confirm closes the circle. Whether the field is open is
 * separate state: a new value can open it, while toggleFilter closes it and clears the text. The
 * filterEnabled output reports each toggle.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  model,
  output,
  untracked,
  viewChild,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { MatTooltipModule } from '@angular/material/tooltip';
import { DateFormatService } from '#web/shared/dates/date-format.service';
import { afterDrawing } from '../after-drawing';
import { FilterHeaderComponent } from '../filter-header/filter-header.component';

/** A text field whose text the caller's function turns into the filter's value; see `filter-converters`. */
@Component({
  selector: 'quillmark-input-filter-with-header',
  imports: [FilterHeaderComponent, MatButtonModule, MatIconModule, MatInputModule, MatTooltipModule],
  templateUrl: './input-filter-with-header.component.html',
  styleUrl: '../filter-body.scss',
  host: { '[attr.title]': 'null' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class InputFilterWithHeaderComponent<Value = unknown> {
  readonly title = input.required<string>();
  readonly showTitle = input(true);
  readonly placeholder = input('');
  readonly titleTooltip = input('');
  readonly stringToFilterConverter = input.required<(text: string) => Value | undefined>();
  readonly filterValue = model<Value | undefined>();

  readonly filterEnabled = output<boolean>();

  private readonly dateFormatService = inject(DateFormatService);
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  /** A value opens the filter; only the user closes it. */
  private readonly isSwitchedOn = linkedSignal<Value | undefined, boolean>({
    source: this.filterValue,
    // Falling back to the previous state keeps the field open when its value is cleared, so the
    // user can go on typing.
    computation: (value, previous) => Boolean(value) || (previous?.value ?? false),
  });

  protected readonly isOpen = computed(() => this.isSwitchedOn() || !this.showTitle());
  /**
   * Writable for typing, but any change of filterValue replaces what was typed.
   */
  protected readonly text = linkedSignal(() => this.textOf(this.filterValue()));
  private readonly typedValue = computed(() => this.stringToFilterConverter()(this.text()));
  /**
   * Compared as JSON because a converter may build a new array or object each time: two separate
   * [1,2] arrays count as applied.
   */
  protected readonly isApplied = computed(
    () => JSON.stringify(this.typedValue()) === JSON.stringify(this.filterValue()),
  );

  constructor() {
    const later = afterDrawing();
    effect(() => {
      // The text is read untracked, so opening an empty field focuses it but emptying an open one
      // does not.
      if (this.isOpen() && !untracked(this.text)) later(() => this.field().nativeElement.focus());
    });
  }

  protected confirm(): void {
    if (!this.isApplied()) this.filterValue.set(this.typedValue());
  }

  protected toggleFilter(): void {
    const opens = !this.isOpen();
    if (!opens) {
      // Must precede confirm, which converts the current text.
      this.text.set('');
      this.confirm();
    }
    // Set after the value has changed, so that whatever the converter makes of an empty text
    // cannot reopen the filter.
    this.isSwitchedOn.set(opens);
    this.filterEnabled.emit(opens);
  }

  private textOf(value: unknown): string {
    // Typed days are read as UTC, so they are written as UTC too.
    if (value instanceof Date) return this.dateFormatService.formatDate(value, true);
    // The values 3 and 5 appear as "3,5".
    if (Array.isArray(value)) return value.join(',');
    return typeof value === 'string' ? value : '';
  }
}
