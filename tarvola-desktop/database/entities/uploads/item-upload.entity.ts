/*
 * Queues a change to an item made offline and hands it back as an entry for the replay. Items of
 * different kinds share the table, so each row notes its kind as text and toDto turns that back
 * into the kind.
 */
import type { ItemTarget } from '#common/records/enumerations/item';
import type { AnyItemDto } from '#common/records/items/any-item';
import { ConvertUtil } from '#desktop/support/convert.util';
import { ItemHelp, type ItemKind } from '../../help/item.help';
import { Column, Table } from '../../schema/decorators';
import { fromJson, toJson } from '../json-column';
import { AbstractUploadEntity, type UploadAction } from './abstract-upload.entity';
import type { ItemQueueEntry, EditedRecord } from './upload-queue-entry';

/**
 * Id mappings and former records lie in the same table under the actions "mapId" and "keepFormer".
 * Whoever reads it must tell the rows apart by their action.
 */
@Table('item_upload_entity')
export class ItemUploadEntity extends AbstractUploadEntity {
  @Column('text') action: UploadAction;
  @Column('text') targetString: ItemTarget;
  @Column('text') dtoString?: string;
  /** On adding, true shares a new animal with its collars' users; on updating, false keeps existing access. */
  @Column('boolean') queryFlag?: boolean;

  constructor(action: UploadAction, target: ItemKind, id: number, dto?: EditedRecord<AnyItemDto>, queryFlag?: boolean) {
    super(id);
    this.action = action;
    // This must stay the reverse of the fromString call in toDto.
    this.targetString = ItemHelp.toString(target);
    this.dtoString = toJson(dto);
    this.queryFlag = queryFlag;
  }

  toDto(): ItemQueueEntry {
    return ConvertUtil.deleteEmpty<ItemQueueEntry>({
      time: this.time,
      class: 'ItemUpload',
      channel: this.action,
      target: ItemHelp.fromString(this.targetString),
      id: this.id,
      dto: fromJson(this.dtoString),
      queryFlag: this.queryFlag,
    });
  }
}
