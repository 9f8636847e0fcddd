import { Column, Table } from '../../schema/decorators';
import { AbstractUploadEntity } from './abstract-upload.entity';

/**
 * What one of the user's own rows (the account, the preferences, the selection) held when the cloud last had it as it is.
 * It lies in the item queue's table under an action of its own, as the id mappings do, and is never sent.
 */
@Table('item_upload_entity')
export class FormerRecordEntity extends AbstractUploadEntity {
  static readonly action = 'keepFormer';

  @Column('text') action: string = FormerRecordEntity.action;
  /** The row's table. */
  @Column('text') targetString: string;
  @Column('text') dtoString: string;
  /** Says nothing here. */
  @Column('boolean') queryFlag?: boolean;

  constructor(table: string, record: object) {
    super(0);
    this.targetString = table;
    this.dtoString = JSON.stringify(record);
  }
}
