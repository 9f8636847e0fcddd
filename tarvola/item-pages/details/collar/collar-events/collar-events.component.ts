/*
 * Pairs a fixed list of event types with the counts found in the event details, and so gives the
 * template one tab record for each type.
 */
import { ChangeDetectionStrategy, Component, computed, input, signal } from '@angular/core';
import { MatTabsModule } from '@angular/material/tabs';
import type { EventDetailsDto } from '#common/records/events/any-event';
import type { CollarDto } from '#common/records/items/device';
import { EventTypeHelper } from '#web/shared/kinds/event-type-helper';
import { EventsTableComponent } from '../../../events/events-table/events-table.component';

/**
 * The order here is the order of the tabs. Thanks to "as const" the second entries stay literal
 * keys, so the compiler checks them against EventDetailsDto.
 */
const countKeys = [
  ['Mortality', 'mortalityCount'],
  ['MortalityImplant', 'mortalityImplantCount'],
  ['Proximity', 'proximityCount'],
  ['Separation', 'separationCount'],
  ['VaginalImplant', 'vaginalImplantCount'],
] as const;

/** One tab for each type of a collar's events, with their number. */
@Component({
  selector: 'quillmark-collar-events',
  imports: [EventsTableComponent, MatTabsModule],
  templateUrl: './collar-events.component.html',
  styleUrl: './collar-events.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CollarEventsComponent {
  readonly collar = input.required<CollarDto>();
  readonly eventDetails = input<EventDetailsDto>();

  /**
   * Nothing in this class resets the index when another collar comes in.
   */
  protected readonly selectedIndex = signal(0);
  /**
   * The tabs exist before the details do, with a count of 0 each. Once mortalityCount is 3, the
   * first tab gets 3, and a count left undefined stays 0.
   */
  protected readonly tabs = computed(() =>
    countKeys.map(([type, key]) => ({
      type,
      title: EventTypeHelper.toPageTitle(type),
      count: this.eventDetails()?.[key] ?? 0,
    })),
  );
}
