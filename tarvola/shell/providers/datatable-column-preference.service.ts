import { inject, Injectable } from '@angular/core';
import { type Observable, of } from 'rxjs';
import { UserService } from '#web/items/user/user.service';
import { EventTypeHelper } from '#web/shared/kinds/event-type-helper';
import { memberOf } from '#web/shared/objects/member-of';
import { LocalStorageService } from '../storage/local-storage.service';

interface TableSettings {
  visibleColumns?: (number | undefined)[];
  pageSize?: number;
  compactMode?: boolean;
}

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

/** Keeps table settings in this browser; the main tables' columns also follow the user, in the preferences. */
@Injectable({ providedIn: 'root' })
export class DatatableColumnPreferenceService {
  private readonly storage = inject(LocalStorageService);
  private readonly userService = inject(UserService);

  get(tableId: string): Observable<TableSettings> {
    const settings = this.storage.getDatatableColumns<TableSettings>(tableId) ?? {};
    const key = preferenceKeys.get(tableId);
    const preferred = key && memberOf(this.userService.userPreferences(), key);
    if (typeof preferred !== 'string' || !preferred) return of(settings);
    return of({ ...settings, visibleColumns: preferred.split(';').filter(Boolean).map(Number) });
  }

  set(tableId: string, settings: TableSettings): Observable<null> {
    this.storage.setDatatableColumns(tableId, settings);
    const key = preferenceKeys.get(tableId);
    if (key && settings.visibleColumns?.length) {
      this.userService.updatePreferences({ [key]: settings.visibleColumns.join(';') });
    }
    return of(null);
  }
}
