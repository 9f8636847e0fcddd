import type { AnyItemDto } from '#common/records/items/any-item';
import type { ShareDto } from '#common/records/items/share';
import { Lib } from '#desktop/support/lib';
import { ItemEntity } from '../../entities/items/item.entity';
import { ShareEntity } from '../../entities/items/share.entity';
import { ItemHelp, type ItemKind } from '../../help/item.help';
import { emailPair } from '../select/select-share.query';
import { UpdateRowsQuery } from '../update-rows.query';

/** Updates items and shares from transfer records. A field that the record lacks is emptied. */
export class UpdateCustomQuery {
  static itemFromDto(kind: ItemKind, item: AnyItemDto): Promise<void> {
    return UpdateRowsQuery.byId(ItemEntity, ItemEntity.updateFromDto(item), ItemHelp.toItemId(kind, item.id));
  }

  /** Sets that user's role. */
  static shareFromDto(kind: ItemKind, share: ShareDto, id: number): Promise<void> {
    const changes = ShareEntity.updateFromDto(share);
    return UpdateRowsQuery.byKey(ShareEntity, changes, ['id', ItemHelp.toItemId(kind, id)], emailPair(share.email));
  }

  /** Sets the signed-in user's own label and colour, and never the role, whatever else the record carries. */
  static shareFromItemDto(kind: ItemKind, { id, label, colorRgbCode }: AnyItemDto): Promise<void> {
    const changes = ShareEntity.updateFromDto({ label, colorRgbCode });
    return UpdateRowsQuery.byKey(ShareEntity, changes, ['id', ItemHelp.toItemId(kind, id)], emailPair(Lib.userEmail));
  }
}
