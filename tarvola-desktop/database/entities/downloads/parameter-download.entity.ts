import { Column, Table } from '../../schema/decorators';

/** Which catalogue is stored: the cloud's catalogue version and the application version, joined by "_". */
@Table('parameter_download_entity')
export class ParameterDownloadEntity {
  @Column('text') version: string;

  constructor(version: string) {
    this.version = version;
  }

  static primaryKeys() {
    return ['version'];
  }
}
