/*
 * Picks one collar out of the positions that the map holds and gives them to a table with sorting,
 * paging and column editing switched off. Nothing is fetched here: a new collar id or a new map
 * value makes the rows compute again.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import type { PositionDto } from '#common/records/events/position';
import { withColumnIds } from '#web/items/events/columns/event-column';
import { StandardEventColumns } from '#web/items/events/columns/standard-event-columns';
import { PositionService } from '#web/items/positions/position.service';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableComponent } from '#web/table/datatable/datatable.component';

/** Lists exactly the positions that the map shows of one collar. */
@Component({
  selector: 'quillmark-positions-table',
  imports: [DatatableComponent],
  templateUrl: './positions-table.component.html',
  host: { style: 'display: block; height: 100%' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PositionsTableComponent {
  readonly collarId = input.required<number>();

  readonly rowClicked = output<PositionDto>();

  protected readonly mapPositions = inject(PositionService).mapPositions;
  private readonly columns = inject(StandardEventColumns);

  /**
   * A collar that the map holds nothing for gives an empty list, so the table gets an array in
   * either case.
   */
  protected readonly positions = computed(
    () => this.mapPositions.value().find(({ id }) => id === this.collarId())?.positions ?? [],
  );

  /**
   * The number in each pair is the column's id, not its place: local time has id 6 but stands
   * second.
   */
  protected readonly config: DatatableConfig<PositionDto> = {
    uniqueId: 'map_positions_tarvola',
    title: 'Positions',
    disableSort: true,
    disableEditColumns: true,
    disablePagination: true,
    select: { doMultiHighlight: true },
    columns: withColumnIds([
      [1, this.columns.acquisitionUtc],
      [6, this.columns.acquisitionLmt],
      [3, this.columns.latitude],
      [4, this.columns.longitude],
      [5, this.columns.altitude],
    ]),
  };
}
