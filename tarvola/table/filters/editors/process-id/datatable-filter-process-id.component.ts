/*
 * Edits a list of ids as chips and suggests more while the user types. Text pushed into filterText
 * is delayed, looked up through the orders service and turned into suggestions. Adding or removing
 * an id emits a new list and leaves the input value untouched, so the chips change once the owner
 * passes the list back.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { catchError, debounceTime, map, type Observable, of, Subject, switchMap } from 'rxjs';
import { showHttpErrorSnackbar } from '#web/rest/notices/show-http-error-snackbar';
import { AdminOrders } from '#web/rest/orders/admin-orders';
import { ChipsAutocompleteComponent } from '#web/shared/inputs/chips-autocomplete/chips-autocomplete.component';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { ExpandableFilterEditor } from '../filter-editor';
import { FilterFrameComponent } from '../frame/filter-frame.component';

/**
 * A shorter text sends no request and empties the suggestions.
 */
const minLookupLength = 2;

const asChips = (ids: readonly string[]) => ids.map((id) => ({ name: id, value: id }));

@Component({
  selector: 'table-datatable-filter-process-id',
  imports: [ChipsAutocompleteComponent, FilterFrameComponent],
  templateUrl: './datatable-filter-process-id.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableFilterProcessIdComponent extends ExpandableFilterEditor<readonly string[]> {
  readonly disabled = input(false);

  private readonly orders = inject(AdminOrders);
  private readonly snackbarService = inject(SnackbarService);
  private readonly chipField = viewChild.required(ChipsAutocompleteComponent);
  private readonly ids = computed(() => this.value() ?? []);

  protected readonly filterText = new Subject<string>();
  protected readonly selectedItems = computed(() => asChips(this.ids()));
  /**
   * A request starts after 500 ms without typing. A newer text then cancels the running lookup, so
   * late results cannot replace newer ones.
   */
  protected readonly suggestions = toSignal(
    this.filterText.pipe(
      debounceTime(500),
      switchMap((text) => (text.length < minLookupLength ? of([]) : this.lookUp(text))),
      map(asChips),
    ),
    { initialValue: [] },
  );

  constructor() {
    super();
    effect(() => {
      // Runs on opening an empty filter, and also when the last id is removed while it is open.
      if (this.expanded() && this.ids().length === 0) this.chipField().focusInput();
    });
  }

  protected add(id: string): void {
    this.valueChange.emit([...this.ids(), id]);
  }

  protected remove(id: string): void {
    this.valueChange.emit(this.ids().filter((other) => other !== id));
  }

  private lookUp(text: string): Observable<string[]> {
    // Orders without an id are dropped and repeated ids merged: "A1", none, "A1" and "A2" give
    // "A1" and "A2".
    return this.orders.getOrdersByFakturaIdContains(text).pipe(
      map((orders) => [...new Set(orders.flatMap(({ fakturaId }) => fakturaId || []))]),
      catchError((error) => {
        showHttpErrorSnackbar(error, this.snackbarService);
        // Caught inside the lookup, so a failed request yields no suggestions but the outer stream
        // lives on for the next text.
        return of([]);
      }),
    );
  }
}
