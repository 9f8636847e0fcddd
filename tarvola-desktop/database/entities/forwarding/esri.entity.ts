import type { EsriProjectDto } from '#common/records/account/forwarding';
import { ConvertUtil } from '#desktop/support/convert.util';
import { Lib } from '#desktop/support/lib';
import { Column, Table } from '../../schema/decorators';
import { present, rowOf } from '../row-fields';

/** A user's ArcGIS project. A user without one has an empty row. */
@Table('esri_entity')
export class EsriEntity {
  @Column('text') userEmail!: string;
  @Column('text') url?: string;
  @Column('text') deviceIds?: string;

  static syncColumns() {
    return ['url', 'deviceIds'];
  }

  static fromDto(dto?: EsriProjectDto): EsriEntity {
    return rowOf(EsriEntity, { userEmail: Lib.userEmail, url: dto?.url, deviceIds: dto?.deviceIds?.join() });
  }

  toDto(): EsriProjectDto {
    return present({ url: this.url, deviceIds: ConvertUtil.stringToNumberArray(this.deviceIds) });
  }
}
