/*
 * Edits a time of day that travels as text holding a count of seconds. The incoming value is
 * parsed and split into clock fields; a choice goes the other way, to seconds and through the
 * bounds, before it reaches the fields and the host.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { ParameterEditorActionsComponent } from '../actions/parameter-editor-actions.component';
import { ClockFieldsComponent } from '../clock-fields/clock-fields.component';
import { type ClockTime, clockTimeOf, secondsOf } from '../clock-fields/clock-time';
import { ParameterEditor, wholeNumber } from '../parameter-editor';

/** A time of day, in seconds since midnight. */
@Component({
  selector: 'quillmark-parameter-time-config',
  imports: [ClockFieldsComponent, ParameterEditorActionsComponent],
  templateUrl: './parameter-time-config.component.html',
  styleUrl: '../editor.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ParameterTimeConfigComponent extends ParameterEditor {
  protected readonly time = this.fieldState(() => clockTimeOf(wholeNumber(this.value())));

  protected choose(time: ClockTime): void {
    // With a parsedMax of 43200, a choice of 13:00 makes 46800 seconds, which is cut to 43200. The
    // fields are then rebuilt from that number, so they show what is emitted.
    const seconds = this.clamp(secondsOf(time));
    this.time.set(seconds === secondsOf(time) ? time : clockTimeOf(seconds));
    this.emit(String(seconds));
  }

  /**
   * An empty text counts as a value here, unlike in the base class.
   */
  protected override hasValueToUndo(): boolean {
    return this.value() != null;
  }

  protected override clear(): void {
    this.time.set({});
  }
}
