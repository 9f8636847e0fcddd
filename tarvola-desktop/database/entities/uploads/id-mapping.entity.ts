import type { IdMapping } from '#common/records/items/id-mapping';
import { Column, Table } from '../../schema/decorators';
import { AbstractUploadEntity } from './abstract-upload.entity';

export type { IdMapping };

/**
 * An id mapping that outlasts a broken run. It lies in the item queue's table under an action of its own, which is
 * never sent, and so goes with the queue: in the step that also replaces the rows with offline ids by the cloud's.
 */
@Table('item_upload_entity')
export class IdMappingEntity extends AbstractUploadEntity {
  static readonly action = 'mapId';

  @Column('text') action: string = IdMappingEntity.action;
  @Column('text') targetString: IdMapping['kind'];
  @Column('text') dtoString: string;
  /** Says nothing here. */
  @Column('boolean') queryFlag?: boolean;

  constructor({ kind, offlineId, onlineId }: IdMapping) {
    super(offlineId);
    this.targetString = kind;
    this.dtoString = JSON.stringify(onlineId);
  }

  toDto(): IdMapping {
    return { kind: this.targetString, offlineId: this.id, onlineId: Number(this.dtoString) };
  }
}
