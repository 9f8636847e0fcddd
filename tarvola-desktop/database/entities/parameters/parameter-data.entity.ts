/*
 * Turns the parameter values of devices into rows and a row back into an entry. A list of devices
 * is broken down step by step to single entries, and the item id is derived from the item kind and
 * the device number at the last step. The entry that comes back no longer names its device.
 */
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceDto } from '#common/records/items/device';
import { ConvertUtil } from '#desktop/support/convert.util';
import { BelongsTo, Column, Table } from '../../schema/decorators';
import { idOfItem, type ItemKind } from '../items/item-kind';
import { rowOf } from '../row-fields';
import { ParameterEntity } from './parameter.entity';

/** The factory value or the user value of one parameter of one device. */
@Table('parameter_data_entity')
export class ParameterDataEntity {
  @Column('text') data?: string;
  @Column('boolean') isUserData!: boolean;
  /** The item id. */
  @Column('text') deviceId!: string;
  @Column('text', { listedIn: () => ParameterEntity, required: true }) parameterId!: string;
  @BelongsTo(() => ParameterEntity, 'parameterId') parameter!: ParameterEntity;

  static primaryKeys() {
    // With the flag in the key, the factory value and the user value of the same parameter and
    // device are two separate rows.
    return ['parameterId', 'deviceId', 'isUserData'];
  }

  static syncColumns() {
    // The other stored columns form the key, so data is all that can change in a row.
    return ['data'];
  }

  static joinColumns() {
    return ['parameter', 'parameter.subsystem'];
  }

  static fromDto(kind: ItemKind, dto: ParameterDataEntry, deviceNumber: number): ParameterDataEntity {
    // A missing flag becomes false, which makes the entry a factory value.
    return rowOf(ParameterDataEntity, {
      deviceId: idOfItem(kind, deviceNumber),
      parameterId: dto.parameterId,
      data: ConvertUtil.toValidUtf8(dto.data),
      isUserData: Boolean(dto.isUserData),
    });
  }

  static fromDtos(kind: ItemKind, dtos: readonly ParameterDataEntry[], deviceNumber: number): ParameterDataEntity[] {
    return dtos.map((dto) => ParameterDataEntity.fromDto(kind, dto, deviceNumber));
  }

  static fromDeviceDto(kind: ItemKind, { id, parameterDataList }: DeviceDto): ParameterDataEntity[] {
    // A device without a list gives no rows.
    return ParameterDataEntity.fromDtos(kind, parameterDataList ?? [], id);
  }

  static fromDeviceDtos(kind: ItemKind, dtos: readonly DeviceDto[]): ParameterDataEntity[] {
    return dtos.flatMap((dto) => ParameterDataEntity.fromDeviceDto(kind, dto));
  }

  toDto(): ParameterDataEntry {
    const { data, isUserData, parameterId } = this;
    // A null or empty value leaves the data key out altogether.
    return data ? { data, isUserData, parameterId } : { isUserData, parameterId };
  }
}
