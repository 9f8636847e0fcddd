import { DesktopWindowEntity } from '#desktop/database/entities/desktop/desktop-window.entity';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import { SelectQuery } from '#desktop/database/queries/select.query';
import type { StoredBounds } from './window-size';

export function loadBounds(): Promise<StoredBounds | undefined> {
  return SelectQuery.dto.one(DesktopWindowEntity);
}

export function saveBounds(bounds: StoredBounds): Promise<void> {
  return InsertQuery.orSync(DesktopWindowEntity.fromDto(bounds));
}
