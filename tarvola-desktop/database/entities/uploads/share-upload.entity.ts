/*
 * Queues a change to the shares of one item. The constructor turns the item kind into its word and
 * the shares into JSON, because both go into text columns; `toDto` reverses the two conversions
 * and adds the `class` word by which the replay tells entries apart.
 */
import type { ItemTarget } from '#common/records/enumerations/item';
import type { ShareDto } from '#common/records/items/share';
import { ConvertUtil } from '#desktop/support/convert.util';
import { ItemHelp, type ItemKind } from '../../help/item.help';
import { Column, Table } from '../../schema/decorators';
import { fromJson, toJson } from '../json-column';
import { AbstractUploadEntity, type UploadAction } from './abstract-upload.entity';
import type { ShareQueueEntry } from './upload-queue-entry';

@Table('share_upload_entity')
export class ShareUploadEntity extends AbstractUploadEntity {
  @Column('text') action: UploadAction;
  @Column('text') targetString: ItemTarget;
  @Column('boolean') keepAccess?: boolean;
  @Column('text') dtosString?: string;

  constructor(action: UploadAction, target: ItemKind, id: number, shares?: readonly ShareDto[], keepAccess?: boolean) {
    super(id);
    this.action = action;
    this.targetString = ItemHelp.toString(target);
    this.dtosString = toJson(shares);
    this.keepAccess = keepAccess;
  }

  /**
   * The stored `action` leaves as `channel`, the name that queue entries use for it.
   */
  toDto(): ShareQueueEntry {
    return ConvertUtil.deleteEmpty<ShareQueueEntry>({
      time: this.time,
      class: 'ShareUpload',
      channel: this.action,
      target: ItemHelp.fromString(this.targetString),
      id: this.id,
      shares: fromJson(this.dtosString),
      keepAccess: this.keepAccess,
    });
  }
}
