/*
 * Builds one tab for each kind of sensor event that is present, in a fixed order. Every tab goes
 * through the same helper, which turns an object of headers and values into rows and keeps rows
 * without a value, so a tab's layout does not shift with the data. A kind without an event gets no
 * tab.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { MatTabsModule } from '@angular/material/tabs';
import type { EventDetailsDto } from '#common/records/events/any-event';
import type { EventDto } from '#common/records/events/event';
import { Translator } from '#web/shared/format/translator';
import { always, eventTimeText } from '../detail-texts';
import { DetailsRowsComponent } from '../details-rows/details-rows.component';

/**
 * Spread first into four of the tabs, so these two rows stand on top there. The Virtual Fence tab
 * lists its own.
 */
const transmitterRows = ({ idSensor, acquisitionTime }: EventDto) => ({
  'Transmitter ID': idSensor,
  'Acquisition Time': eventTimeText(acquisitionTime),
});

/**
 * The loose comparison catches null and undefined but lets zero through: 0 gives '0.0 °C', and
 * 38.26 gives '38.3 °C'.
 */
const temperatureText = (degrees: number | undefined) => (degrees == null ? '' : `${degrees.toFixed(1)} °C`);

/**
 * Row is inferred from the event, so each callback sees the fields of its own event type.
 */
function tab<Row>(
  label: string,
  event: Row | undefined,
  values: (event: Row) => Record<string, Parameters<typeof always>[0]>,
) {
  // An empty array vanishes when the list of tabs is flattened, while a tab object passes through
  // flat unchanged.
  if (!event) return [];
  return { label, rows: Object.entries(values(event)).map(([header, value]) => ({ header, text: always(value) })) };
}

/** The newest event of each sensor that an animal or a collar has heard from. */
@Component({
  selector: 'quillmark-events-status',
  imports: [DetailsRowsComponent, MatTabsModule],
  templateUrl: './events-status.component.html',
  styleUrl: './events-status.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EventsStatusComponent {
  readonly statusEvents = input<EventDetailsDto>();
  readonly isLoading = input(false);

  /**
   * Before the events arrive an empty object stands in, which leads to no tabs at all.
   */
  protected readonly tabs = computed(() => {
    const events = this.statusEvents() ?? {};
    return [
      tab('Proximity', events.lastProximity, (event) => ({
        ...transmitterRows(event),
        Alive: Translator.alive(event.alive),
      })),
      tab('Mortality Implant', events.lastMortalityImplant, (event) => ({
        ...transmitterRows(event),
        Temperature: temperatureText(event.temperature),
        'Heart rate': event.heartRate,
      })),
      tab('Separation', events.lastSeparation, (event) => ({
        ...transmitterRows(event),
        Alive: Translator.alive(event.alive),
        Received: event.received ? 'Received' : 'Not Received',
      })),
      tab('Vaginal Implant', events.lastVaginalImplant, (event) => ({
        ...transmitterRows(event),
        'Activity Level': event.activityLevel,
        Temperature: temperatureText(event.temperature),
      })),
      tab('Virtual Fence', events.lastVirtualFence, (event) => ({
        'Entered in virtual Fence': event.vfEntered,
        'Latitude/Longitude': `${event.latitude ?? ''} / ${event.longitude ?? ''}`,
        'Acquisition Time': eventTimeText(event.acquisitionTime),
      })),
    ].flat();
  });
}
