import { inject, Injectable } from '@angular/core';
import { type Observable, of } from 'rxjs';
import { LocalStorageService } from '#web/core/storage/local-storage.service';

export interface TableSettings {
  /** Column ids in display order; a column without an id leaves an empty entry. */
  visibleColumns?: (number | null | undefined)[];
  pageSize?: number;
  compactMode?: boolean;
}

/** Where tables keep their settings: in the user's local storage, unless the application provides another store. */
@Injectable({ providedIn: 'root' })
export class DatatableColumnStorageService {
  private readonly localStorageService = inject(LocalStorageService);

  get(uniqueId: string): Observable<TableSettings | undefined> {
    return of(this.localStorageService.getDatatableColumns<TableSettings>(uniqueId));
  }

  /** Leaves the settings as they are that `changes` lacks. */
  set(uniqueId: string, changes: TableSettings): Observable<unknown> {
    this.localStorageService.setDatatableColumns(uniqueId, { ...this.stored(uniqueId), ...changes });
    return of(undefined);
  }

  /** Settings that cannot be read count as none. */
  private stored(uniqueId: string): TableSettings | undefined {
    try {
      return this.localStorageService.getDatatableColumns<TableSettings>(uniqueId);
    } catch {
      return undefined;
    }
  }
}
