import { ChangeDetectionStrategy, ChangeDetectorRef, Component, computed, inject } from '@angular/core';
import { MatInputModule } from '@angular/material/input';
import { clamp } from '#common/clamp';
import { splitTimeSpan, TIME_UNITS } from '../../display/device-time';
import { ParameterEditorActionsComponent } from '../actions/parameter-editor-actions.component';
import { ParameterEditor, wholeNumber } from '../parameter-editor';

const MOST_FIELDS = 3;
const units = TIME_UNITS.map((unit, index) => ({ ...unit, index }));
const emptyTexts = units.map(() => '');

const totalOf = (texts: readonly string[]) =>
  Math.round(units.reduce((sum, unit) => sum + Number(texts[unit.index]) * unit.length, 0));

/** A duration in milliseconds, edited in the three largest units that its maximum can reach. */
@Component({
  selector: 'quillmark-parameter-timespan-config',
  imports: [MatInputModule, ParameterEditorActionsComponent],
  templateUrl: './parameter-timespan-config.component.html',
  styleUrl: '../editor.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ParameterTimespanConfigComponent extends ParameterEditor {
  private readonly changeDetector = inject(ChangeDetectorRef);

  protected readonly shownUnits = computed(() => {
    const longest = Math.max(wholeNumber(this.config()?.parsedMax) ?? 1, 1);
    return units.filter(({ length }) => length <= longest).slice(0, MOST_FIELDS);
  });

  /** One text for each unit. The hidden ones count too, so a remainder survives an edit. */
  protected readonly texts = this.fieldState(() => this.textsOf(wholeNumber(this.value())));

  protected commit(index: number, field: HTMLInputElement): void {
    const isLargest = index === this.shownUnits()[0].index;
    const cap = isLargest ? Infinity : units[index - 1].inNext - 1;
    const count = clamp(Number(field.value), 0, cap);
    const texts = this.texts().with(index, field.value && String(count));

    const total = this.clamp(totalOf(texts));
    this.texts.set(total === 0 ? texts : this.textsOf(total));
    // At once, because the user types into the next field already.
    this.changeDetector.detectChanges();
    // The binding sees no change when the entry is corrected to what the field held before.
    field.value = this.texts()[index];
    if (total !== 0) this.emit(String(total));
  }

  /** A total of 0 is no value, but the user may be on the way to the next field. */
  protected leave(fields: HTMLElement, next: EventTarget | null): void {
    // A field that loses the focus to another window stays the active element.
    if (fields.contains(next instanceof Node ? next : document.activeElement) || totalOf(this.texts()) !== 0) return;
    if (String(this.texts()) !== String(this.textsOf(wholeNumber(this.value())))) this.withdraw();
  }

  protected override clear(): void {
    this.texts.set(emptyTexts);
  }

  /** A unit without a field is folded into the next smaller one. */
  private textsOf(milliseconds: number | undefined): string[] {
    if (milliseconds === undefined) return emptyTexts;
    // Folding takes a year for 360 days, which must not falsify a value that no maximum rules out.
    if (this.shownUnits().length === 1) return emptyTexts.with(-1, String(milliseconds));
    const counts = splitTimeSpan(milliseconds);
    for (const unit of units.slice(0, -1).filter((unit) => !this.shownUnits().includes(unit))) {
      counts[unit.index + 1] += counts[unit.index] * unit.inNext;
      counts[unit.index] = 0;
    }
    return counts.map(String);
  }
}
