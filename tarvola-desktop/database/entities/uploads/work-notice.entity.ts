import type { WorkNoticeDto } from '#common/records/desktop';
import { Column, Table } from '../../schema/decorators';
import { pick } from '../row-fields';

/** What the cloud has not taken over as its user entered it. It waits here until that user has read it. */
@Table('work_notice_entity')
export class WorkNoticeEntity {
  @Column('integer', { generated: true }) id!: number;
  @Column('text') userEmail: string;
  @Column('text') title: string;
  @Column('text') text: string;

  constructor(userEmail: string, title: string, text: string) {
    this.userEmail = userEmail;
    this.title = title;
    this.text = text;
  }

  static primaryKeys() {
    return ['id'];
  }

  toDto(): WorkNoticeDto {
    return pick(this, ['title', 'text']);
  }
}
