/*
 * Presents the last event of a trap as rows of text, computed again whenever the event input
 * changes.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import type { TrapEventDto } from '#common/records/events/event';
import { always, eventTimePattern } from '#web/items/widgets/detail-texts';
import { DetailsRowsComponent } from '#web/items/widgets/details-rows/details-rows.component';
import { presentRows } from '#web/shared/components/device-specs/spec-row';
import { toDateTime } from '#web/shared/dates/date-time';
import { Translator } from '#web/shared/format/translator';

/**
 * Without a number of seconds the conversion is skipped and undefined is passed on, so no day
 * count is made up for a missing value.
 */
const daysText = (seconds: number | undefined) => seconds && always(Translator.convertSecondsToDays(seconds));

@Component({
  selector: 'quillmark-trap-status',
  imports: [DetailsRowsComponent],
  templateUrl: './trap-status.component.html',
  styleUrl: './trap-status.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TrapStatusComponent {
  readonly lastTrapEvent = input<TrapEventDto>();

  protected readonly rows = computed(() => {
    const event = this.lastTrapEvent();
    // No event gives undefined instead of rows, which lets the template tell a trap without events
    // from an event with missing fields.
    if (!event) return undefined;
    // The time is parsed only if there is one.
    return presentRows({
      'Sensor ID': event.idSensor,
      'Acquisition Time': always(event.scts && toDateTime(event.scts).toFormat(eventTimePattern)),
      Triggered: event.triggered ? 'Yes' : 'No',
      'Time Since Trigger': daysText(event.timeSinceTrigger),
      'Remaining Lifetime': daysText(event.remainingLifetime),
    });
  });
}
