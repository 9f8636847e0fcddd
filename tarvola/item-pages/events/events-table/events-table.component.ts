/*
 * Fills in the base table for a single device, with the type and the device given by the parent.
 * Changing either input flows through the base class into new queries.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import type { AnyEventDto, SummarisedEventType } from '#common/records/events/any-event';
import { MobileService } from '#web/core/services/mobile.service';
import type { TableItems } from '#web/items/events/paging/paged-table-state';
import { PagedTableComponent } from '#web/items/events/paging/paged-table/paged-table.component';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { FloatingButtonsComponent } from '#web/table/floating-buttons/floating-buttons.component';
import { FloatingButtonTypes } from '#web/table/selection/floating-button-types';
import { EventTable } from '../event-table';

/** The events of one type of one device. */
@Component({
  selector: 'quillmark-events-table',
  imports: [FloatingButtonsComponent, PagedTableComponent],
  templateUrl: './events-table.component.html',
  styleUrl: './events-table.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EventsTableComponent extends EventTable {
  /**
   * An input signal can be called like a function, so it fulfils the abstract member directly.
   */
  readonly eventType = input.required<SummarisedEventType>();
  readonly device = input.required<{ id: number }>();

  protected readonly isNarrow = inject(MobileService).isOn;
  protected readonly floatingButtons = [FloatingButtonTypes.Export];
  protected readonly allowsMultipleFiles = false;
  /**
   * The type of event decides the kind of item: trap events belong to a trap, all others to a
   * collar.
   */
  protected readonly items = (): TableItems => ({
    itemType: this.isTrap() ? 'trap' : 'collar',
    ids: [this.device().id],
  });

  /**
   * The id contains the type, as in "details_Trap_tarvola", so each type has its own; the
   * session's filters are stored under it too.
   */
  protected readonly config = computed((): DatatableConfig<AnyEventDto> => ({
    ...this.commonConfig(),
    uniqueId: `details_${this.eventType()}_tarvola`,
    headerIconButtons: [this.exportButton],
  }));
}
