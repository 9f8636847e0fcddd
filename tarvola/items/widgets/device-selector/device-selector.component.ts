/*
 * Keeps the list of typed-in devices, each ticked or not, and tells the page about every change.
 * The list starts from the deviceIdsFilter query parameter or, without one, from the session.
 * Every change goes through store, which updates the signal and the session together, and is then
 * announced through the outputs. On the map page the positions of the listed devices are requested
 * too.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  type OnInit,
  output,
  signal,
} from '@angular/core';
import { FormsModule } from '@angular/forms';
import { MatButtonModule } from '@angular/material/button';
import { MatCheckboxModule } from '@angular/material/checkbox';
import { MatIconModule } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { MatMenuModule } from '@angular/material/menu';
import { MatTooltipModule } from '@angular/material/tooltip';
import { ActivatedRoute, Router } from '@angular/router';
import type { MapPositionsDto } from '#common/records/events/position';
import { type SelectedDevice, UtilService } from '#web/core/services/util.service';
import { isTrapDeviceId, parseDeviceIdList } from '#web/shared/devices/device-ids';
import { ColorPickerComponent } from '#web/shared/inputs/color-picker/color-picker.component';
import { ItemTypeHelper } from '#web/shared/kinds/item-type-helper';

/**
 * The colour is added for display and comes from the map positions; the stored rows go without it.
 */
type DeviceRow = SelectedDevice & { color?: string };

/**
 * Sorting makes the result independent of row order: 7 ticked and 5 unticked give '5:false,7:true'
 * whichever comes first. Ticking a box changes it.
 */
const signatureOf = (rows: readonly DeviceRow[]) =>
  rows
    .map(({ id, checked }) => `${id}:${checked}`)
    .sort()
    .join();

/** A list of devices that the user types in by number. It lasts for the session. */
@Component({
  selector: 'quillmark-device-selector',
  imports: [
    ColorPickerComponent,
    FormsModule,
    MatButtonModule,
    MatCheckboxModule,
    MatIconModule,
    MatInputModule,
    MatMenuModule,
    MatTooltipModule,
  ],
  templateUrl: './device-selector.component.html',
  styleUrl: './device-selector.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DeviceSelectorComponent implements OnInit {
  readonly isMapPage = input(false, { transform: booleanAttribute });
  readonly allDeviceIds = input<{ collars?: readonly number[]; traps?: readonly number[] }>({});
  readonly mapPositions = input<readonly Pick<MapPositionsDto, 'id' | 'color'>[]>([]);

  readonly selectedFilterIdsChangeEvent = output<SelectedDevice[]>();
  readonly clearMapPositionsEvent = output();
  readonly colorChanged = output<{ $event: string; item: DeviceRow }>();
  readonly setMapFocus = output<number>();
  readonly getPositionsForDevices = output<SelectedDevice[]>();

  private readonly utilService = inject(UtilService);
  private readonly router = inject(Router);
  private readonly route = inject(ActivatedRoute);
  private readonly selectedDeviceIds = signal<SelectedDevice[]>([]);
  /**
   * What the list looked like on arrival; store compares against it.
   */
  private initialSignature = '';

  protected readonly value = signal('');
  /**
   * The template can reach only members of the class, hence this reference to the imported
   * function.
   */
  protected readonly isTrap = isTrapDeviceId;
  protected readonly tooltipContent = [
    '37789',
    'Collar 37789',
    '37789-37792',
    '37789-37792,37796,37785',
    '37789,37790,37791,37792',
    '37789 37790 37791 37792',
    'Collar 37789 Collar 37790 Collar 37791 Collar 37792',
    'Collar 37789,Collar 37790,Collar 37791,Collar 37792',
  ];

  /**
   * Also true for an empty list, as every finds nothing to refute it.
   */
  protected readonly allDevicesSelectedCheckbox = computed(() => this.selectedDeviceIds().every((row) => row.checked));
  /**
   * Highest id first. The map call has already made a new array, so sorting in place does not
   * disturb the signal's own value.
   */
  protected readonly sortedSelectedDeviceIds = computed((): DeviceRow[] =>
    this.selectedDeviceIds()
      .map((row) => ({ ...row, color: this.mapPositions().find(({ id }) => id === row.id)?.color }))
      .sort((first, second) => second.id - first.id),
  );

  /**
   * Runs here and not in the constructor because isMapPage, read on the way to the outputs, is not
   * yet bound there.
   */
  ngOnInit(): void {
    const asked = this.route.snapshot.queryParamMap.get('deviceIdsFilter');
    const rows = asked
      ? parseDeviceIdList(asked).map((id) => ({ id, checked: true }))
      : this.utilService.getSessionDeviceIds();
    // Must be set before the rows are stored. Otherwise store would take the opening list for a
    // change and clear the local state and filters.
    this.initialSignature = signatureOf(rows);
    if (rows.length > 0) this.setDataAndEmitPositionsEvent(rows);
  }

  /** What names no device of the user's stays in the field. */
  protected selectedCollars(text: string): void {
    const { collars = [], traps = [] } = this.allDeviceIds();
    // Collars and traps are looked up together; ids outside both lists are never added.
    const known = new Set([...collars, ...traps]);
    const rows = new Map(this.selectedDeviceIds().map((row) => [row.id, row]));
    // A set, so that an entry typed twice is handed back once. With 37789 known, '37789, 99, 99'
    // adds 37789 and leaves '99' in the field.
    const setAside = new Set<string>();
    for (const part of text.split(',').map((entry) => entry.trim())) {
      const ids = parseDeviceIdList(part).filter((id) => known.has(id));
      // An entry is handed back when none of its ids is known. If some are known, those are added
      // and the rest of that entry is dropped.
      if (part && ids.length === 0) setAside.add(part);
      // A device already in the list keeps its tick or lack of one; a new one starts ticked.
      for (const id of ids) rows.set(id, rows.get(id) ?? { id, checked: true });
    }
    this.value.set([...setAside].join(', '));
    // Ticked rows go first. The sort is stable, so within each half the earlier rows stay ahead of
    // the new ones.
    this.setDataAndEmitPositionsEvent(
      [...rows.values()].sort((first, second) => Number(second.checked) - Number(first.checked)),
    );
  }

  protected selectAll(checked: boolean): void {
    // Unticking all keeps the rows in the list and sends an empty filter, whereas onCheckboxChange
    // sends the rows with their ticks.
    const rows = this.selectedDeviceIds().map(({ id }) => ({ id, checked }));
    this.setDataAndEmitPositionsEvent(rows, checked ? rows : []);
  }

  protected onCheckboxChange(id: number, checked: boolean): void {
    this.setDataAndEmitPositionsEvent(this.selectedDeviceIds().map((row) => (row.id === id ? { id, checked } : row)));
  }

  protected removeDeviceId(id: number): void {
    this.setDataAndEmitPositionsEvent(this.selectedDeviceIds().filter((row) => row.id !== id));
  }

  /**
   * Bypasses setDataAndEmitPositionsEvent, as the map is to be cleared here and not asked for the
   * positions of an empty list.
   */
  protected clearSelection(): void {
    this.store([]);
    this.selectedFilterIdsChangeEvent.emit([]);
    this.clearMapPositionsEvent.emit();
  }

  protected navigateToDeviceDetails(id: number): void {
    void this.router.navigateByUrl(ItemTypeHelper.toRoute(isTrapDeviceId(id) ? 'trap' : 'collar', id));
  }

  /**
   * The filter can differ from the stored rows, as in selectAll; by default they are the same.
   * Storing comes first, so listeners find the session up to date.
   */
  private setDataAndEmitPositionsEvent(rows: SelectedDevice[], filterRows = rows): void {
    this.store(rows);
    this.selectedFilterIdsChangeEvent.emit(filterRows);
    if (this.isMapPage()) this.getPositionsForDevices.emit(rows);
  }

  private store(rows: SelectedDevice[]): void {
    this.selectedDeviceIds.set(rows);
    this.utilService.setSessionDeviceIds(rows);
    // Leaves the saved state and filters alone while the list equals the one on arrival, so merely
    // opening the page does not reset them. An empty list clears them in any case.
    if (rows.length === 0 || signatureOf(rows) !== this.initialSignature) {
      this.utilService.clearLocalDeviceState();
      this.utilService.clearDeviceListFilters();
    }
  }
}
