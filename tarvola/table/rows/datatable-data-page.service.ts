import { computed, Injectable, signal } from '@angular/core';

/** The rows of the table page that changed last, in whichever table. */
@Injectable({ providedIn: 'root' })
export class DatatableDataPageService<Row = unknown> {
  readonly dataPage = signal<readonly Row[]>([]);
  readonly hasData = computed(() => this.dataPage().length > 0);
  readonly hasNoData = computed(() => !this.hasData());
}
