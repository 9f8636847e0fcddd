import { ChangeDetectionStrategy, Component, effect, viewChild } from '@angular/core';
import { DateTime } from 'luxon';
import { DatepickerComponent } from '#web/shared/inputs/datepicker/datepicker.component';
import { DEVICE_EPOCH } from '../../display/device-time';
import { ParameterEditorActionsComponent } from '../actions/parameter-editor-actions.component';
import { ClockFieldsComponent } from '../clock-fields/clock-fields.component';
import { type ClockTime, secondsOf } from '../clock-fields/clock-time';
import { ParameterEditor, wholeNumber } from '../parameter-editor';

interface DayAndTime extends ClockTime {
  /** The start of a UTC day, as ISO text. */
  day?: string;
}

function fieldsOf(seconds: number | undefined): DayAndTime {
  if (seconds === undefined) return {};
  const instant = DEVICE_EPOCH.plus({ seconds });
  return { day: instant.startOf('day').toISO() ?? undefined, hour: instant.hour, minute: instant.minute };
}

/** A point in time, in seconds since 2000. It is shown in UTC, whatever the computer's zone. */
@Component({
  selector: 'quillmark-parameter-date-time-config',
  imports: [ClockFieldsComponent, DatepickerComponent, ParameterEditorActionsComponent],
  templateUrl: './parameter-date-time-config.component.html',
  styleUrl: '../editor.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ParameterDateTimeConfigComponent extends ParameterEditor {
  protected readonly fields = this.fieldState(() => fieldsOf(wholeNumber(this.value())));

  private readonly datepicker = viewChild(DatepickerComponent);

  constructor() {
    super();
    // A binding would not take back a day that is clamped to the one shown before.
    effect(() => this.datepicker()?.value.set(this.fields().day));
  }

  protected change(edit: DayAndTime): void {
    const hadDay = !!this.fields().day;
    const fields = { ...this.fields(), ...edit };
    this.fields.set(fields);
    if (!fields.day) {
      // An hour or a minute waits for its day.
      if (hadDay) this.withdraw();
      return;
    }
    const entered = DateTime.fromISO(fields.day).diff(DEVICE_EPOCH).as('seconds') + secondsOf(fields);
    const seconds = this.clamp(entered);
    if (seconds !== entered) this.fields.set(fieldsOf(seconds));
    this.emit(String(seconds));
  }

  protected override hasValueToUndo(): boolean {
    return this.value() != null;
  }

  protected override clear(): void {
    this.fields.set({});
  }
}
