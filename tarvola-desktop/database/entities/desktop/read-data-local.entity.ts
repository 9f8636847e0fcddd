import { Column, Table } from '../../schema/decorators';

/** The latest read of one kind of data from one device. */
@Table('read_data_local_entity')
export class ReadDataLocalEntity {
  @Column('text') composite: string;
  @Column('integer') deviceId: number;
  @Column('text') type: string;
  /** Milliseconds. */
  @Column('integer') duration?: number;
  /** When the read ended, as time text. */
  @Column('text') latestRead?: string;

  constructor(read: { deviceId: number; type: string; latestRead?: string; duration?: number }) {
    this.composite = `${read.deviceId}${read.type}`;
    this.deviceId = read.deviceId;
    this.type = read.type;
    this.duration = read.duration || undefined;
    this.latestRead = read.latestRead || undefined;
  }
}
