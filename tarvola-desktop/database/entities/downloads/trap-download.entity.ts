import { Column, Table } from '../../schema/decorators';

/** How far the download of a trap's events has got. */
@Table('trap_download_entity')
export class TrapDownloadEntity {
  @Column('integer') id: number;
  @Column('integer') gtId: number;

  constructor(id: number, gtId = 0) {
    this.id = id;
    this.gtId = gtId;
  }

  static fromId(id: number): TrapDownloadEntity {
    return new TrapDownloadEntity(id);
  }

  static syncColumns() {
    return ['gtId'];
  }
}
