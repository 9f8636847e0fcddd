import { ChangeDetectionStrategy, Component, computed } from '@angular/core';
import { MatAutocompleteModule, type MatAutocompleteTrigger } from '@angular/material/autocomplete';
import { MatInputModule } from '@angular/material/input';
import { timezoneOffsetTable } from '#web/shared/dates/timezone-offset-table';
import { hoursAndMinutes, MINUTES_PER_QUARTER } from '../../display/device-time';
import { ParameterEditorActionsComponent } from '../actions/parameter-editor-actions.component';
import { ParameterEditor, wholeNumber } from '../parameter-editor';

const zones = timezoneOffsetTable.map(({ name, offset }) => {
  const offsetText = `${offset < 0 ? '-' : '+'}${hoursAndMinutes(offset)}`;
  return {
    quarterHours: offset / MINUTES_PER_QUARTER,
    label: `UTC${offsetText.replace(':00', '')} (${name})`,
    searchTexts: [name.toLowerCase(), offsetText],
  };
});

/** A device's offset from UTC, in quarter hours. */
@Component({
  selector: 'quillmark-parameter-timezone-config',
  imports: [MatAutocompleteModule, MatInputModule, ParameterEditorActionsComponent],
  templateUrl: './parameter-timezone-config.component.html',
  styleUrl: '../editor.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ParameterTimezoneConfigComponent extends ParameterEditor {
  private readonly chosenLabel = this.fieldState(
    () => zones.find(({ quarterHours }) => quarterHours === wholeNumber(this.value()))?.label ?? '',
  );

  /** What the user is typing in place of the chosen zone. */
  protected readonly typed = this.fieldState<string | undefined>(() => void this.value());
  protected readonly text = computed(() => this.typed() ?? this.chosenLabel());

  private readonly search = computed(() => this.typed()?.trim().toLowerCase() ?? '');
  protected readonly suggestions = computed(() =>
    zones.filter(({ searchTexts }) => searchTexts.some((text) => text.includes(this.search()))),
  );

  protected choose(label: string): void {
    this.typed.set(undefined);
    this.chosenLabel.set(label);
    this.emit(zones.find((zone) => zone.label === label)?.quarterHours.toString());
  }

  /**
   * Only for typed text: a field without any offers all zones, and a stray Enter would put the device ten hours behind UTC.
   * A highlighted suggestion is the list's to take.
   */
  protected takeFirstSuggestion(list: MatAutocompleteTrigger): void {
    const first = this.suggestions().at(0);
    if (!first || !this.search() || (list.panelOpen && list.activeOption)) return;
    this.choose(first.label);
    list.closePanel();
  }

  /** A field that has been left shows the zone in force again, as soon as its suggestions are closed too. */
  protected dropTypedText(field: HTMLInputElement): void {
    if (document.activeElement !== field) this.typed.set(undefined);
  }

  protected override clear(): void {
    this.typed.set(undefined);
    this.chosenLabel.set('');
  }
}
