import { inject, Injectable } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { EMPTY, filter, map, type Observable, startWith, switchMap, take } from 'rxjs';
import { currentlyLoggedInUserKey } from '#web/core/storage/storage-version';
import { UserService } from '#web/items/user/user.service';
import { EventTypeHelper } from '#web/shared/kinds/event-type-helper';
import { memberOf } from '#web/shared/objects/member-of';
import { DatatableColumnStorageService, type TableSettings } from '#web/table/columns/datatable-column-storage.service';

// The traps list has no key: `trapTableColumns` belongs to the trap event tables, which number their columns differently.
const preferenceKeys = new Map<string, string>([
  ['animals_tarvola', 'animalTableColumns'],
  ['collars_tarvola', 'collarTableColumns'],
  ['positions_tarvola', 'positionTableColumns'],
  ...EventTypeHelper.all()
    .filter((type) => type !== 'Position')
    .flatMap((type) => {
      const key = `${EventTypeHelper.toLowerCaseString(type)}TableColumns`;
      return [`${type}_tarvola`, `details_${type}_tarvola`].map((tableId) => [tableId, key] as const);
    }),
]);

interface OwnedTableSettings extends TableSettings {
  /** Who has chosen the columns: all users of a desktop share its storage. */
  user?: string;
}

const currentUser = () => localStorage.getItem(currentlyLoggedInUserKey)?.toLowerCase();

/** Keeps table settings in this browser; the main tables' columns also follow the user, in the preferences. */
@Injectable({ providedIn: 'root' })
export class DatatableColumnPreferenceService extends DatatableColumnStorageService {
  private readonly userService = inject(UserService);
  private readonly arrival = toObservable(this.userService.latestPreferences).pipe(filter(Boolean), take(1));
  /** The tables whose columns the user has changed since the start. */
  private readonly changedTables = new Set<string>();

  /** Answers at once, and again when late preferences arrive, unless the user has changed the columns meanwhile. */
  override get(tableId: string): Observable<TableSettings | undefined> {
    const key = preferenceKeys.get(tableId);
    if (!key) return super.get(tableId);
    const { latestPreferences } = this.userService;
    const lateArrival = latestPreferences() ? EMPTY : this.arrival;
    return lateArrival.pipe(
      filter(() => !this.changedTables.has(tableId)),
      startWith(undefined),
      switchMap(() => super.get(tableId)),
      map((settings: OwnedTableSettings | undefined) => {
        const preferred = String(memberOf(latestPreferences(), key) ?? '');
        const own = settings?.user === currentUser() ? settings?.visibleColumns : undefined;
        return { ...settings, visibleColumns: preferred ? preferred.split(';').filter(Boolean).map(Number) : own };
      }),
    );
  }

  override set(tableId: string, changes: TableSettings): Observable<unknown> {
    const key = preferenceKeys.get(tableId);
    if (!key || !changes.visibleColumns?.length) return super.set(tableId, changes);
    this.changedTables.add(tableId);
    this.userService.updatePreferences({ [key]: changes.visibleColumns.join(';') });
    const owned: OwnedTableSettings = { ...changes, user: currentUser() };
    return super.set(tableId, owned);
  }
}
