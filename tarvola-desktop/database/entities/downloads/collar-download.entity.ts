import { Column, Table } from '../../schema/decorators';

/** How far the download of a collar's events has got, and whether it has events to upload. */
@Table('collar_download_entity')
export class CollarDownloadEntity {
  @Column('integer') id: number;
  /** The cloud's highest event id when the last complete download began; 0 before the first. */
  @Column('integer') gtId: number;
  @Column('boolean') doUpload?: boolean;
  /** As the cloud counted at the last position download. */
  @Column('integer') positionCount?: number;

  constructor(id: number, gtId = 0, doUpload = false, positionCount = 0) {
    this.id = id;
    this.gtId = gtId;
    this.doUpload = doUpload;
    this.positionCount = positionCount;
  }

  static fromId(id: number): CollarDownloadEntity {
    return new CollarDownloadEntity(id);
  }

  static syncColumns() {
    return ['gtId', 'positionCount'];
  }
}
