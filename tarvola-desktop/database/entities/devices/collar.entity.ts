/*
 * Stores collars and builds two records from them: the full one and a shorter one for the
 * dashboard. A collar row has little of its own, so both records are put together from the joined
 * item, device and latest data rows and from related data such as shares and deployments. A caller
 * with many collars can pass in the related data that it has already read, and otherwise the
 * collar reads it for itself. Both conversions need a row that was loaded with its joins.
 */
import type { CollarDashboardDto } from '#common/records/items/dashboard';
import type { DeploymentDto } from '#common/records/items/deployment';
import type { CollarDto } from '#common/records/items/device';
import { DataForwardingHelp } from '../../help/data-forwarding.help';
import { SensorHelp } from '../../help/sensor.help';
import { SelectRowsQuery } from '../../queries/select-rows.query';
import { SelectDtoQuery } from '../../queries/select/select-dto.query';
import { BelongsTo, Column, Table } from '../../schema/decorators';
import { DeviceEntity, type LoadParameters } from '../catalogue/device.entity';
import { DesktopDeviceEntity } from '../desktop/desktop-device.entity';
import { EsriEntity } from '../forwarding/esri.entity';
import { MovebankEntity } from '../forwarding/movebank.entity';
import { DeploymentEntity } from '../items/deployment.entity';
import { CollarGroupEntity } from '../items/group.entity';
import type { ItemRelatedData } from '../items/item-kind';
import { ItemEntity } from '../items/item.entity';
import { CollarLastDataEntity } from '../items/last-data.entity';
import type { ParameterDataEntity } from '../parameters/parameter-data.entity';
import { pick, present, rowOf } from '../row-fields';
import { ScheduleEntity } from '../schedules/schedule.entity';
import { VirtualFenceRuleEntity } from '../schedules/virtual-fence-rule.entity';
import { AbstractLongRangeDeviceEntity } from './abstract-long-range-device.entity';

const FIELDS = [
  'availableEventUploadCount',
  'externalDropOffRadioFiringParameterData',
  'internalDropOffRadioFiringParameterData',
] as const;
/**
 * These values are not columns of the collar. The list types them in `CollarRelatedData` and
 * copies them into the record, so the two cannot drift apart.
 */
const RELATED_FIELDS = [
  'notifications',
  'schedules',
  'virtualFenceConstructionRules',
  'deployments',
  'movebankForwardingStatus',
  'esriForwardingStatus',
] as const;

export interface CollarRelatedData extends ItemRelatedData, Pick<CollarDto, (typeof RELATED_FIELDS)[number]> {
  desktopDevice?: DesktopDeviceEntity;
  parameterDatas?: ParameterDataEntity[];
  /** The empty text says that the collar has none, so that it is not looked up again. */
  beaconFrequencyValue?: string;
}

@Table('collar_entity')
export class CollarEntity extends AbstractLongRangeDeviceEntity {
  static override readonly target = 'collar';

  // The attached devices need not have rows of their own.
  @Column('integer') vhfBeaconTransmitterId?: number;
  @Column('integer') internalDropOffId?: number;
  @Column('integer') externalDropOffId?: number;
  @Column('integer') cameraId?: number;
  @Column('integer') vitId?: number;
  @Column('integer') mitId?: number;
  @Column('text') externalDropOffRadioFiringParameterData?: string;
  @Column('text') internalDropOffRadioFiringParameterData?: string;
  @Column('integer') availableEventUploadCount?: number;
  @BelongsTo(() => ItemEntity, 'itemId') item!: ItemEntity;
  @BelongsTo(() => DeviceEntity, 'deviceId') device!: DeviceEntity;
  @BelongsTo(() => CollarLastDataEntity, 'lastDataId') lastData!: CollarLastDataEntity;

  static override syncColumns(): string[] {
    // `fromDto` picks from the same two lists. A field added only there would be stored with a new
    // collar but not refreshed by later downloads.
    return [...super.syncColumns(), ...FIELDS, ...SensorHelp.keys()];
  }

  static toGroup(): typeof CollarGroupEntity {
    return CollarGroupEntity;
  }

  static override fromDto(dto: CollarDto): CollarEntity {
    return rowOf(CollarEntity, {
      ...CollarEntity.longRangeColumnsOf(dto),
      ...pick(dto, [...FIELDS, ...SensorHelp.keys()]),
    });
  }

  async toDto(loadParameters?: LoadParameters, data?: CollarRelatedData): Promise<CollarDto> {
    // Data that is given is taken as complete and nothing is added to it here. Without it, only
    // the mode 'none' skips the schedules and fences. A missing mode reads them, and
    // `DeviceEntity.toDto` later treats it as 'remote'.
    const related = data ?? (await this.toDtoData(loadParameters === 'none'));
    // `toDtoData` sets no `shareDtos`, `parameterDatas` or `beaconFrequencyValue`. They then stay
    // undefined, which tells `DeviceEntity.toDto` to read the parameter values and the frequency
    // itself.
    const { share, shareDtos, parameterDatas, beaconFrequencyValue } = related;
    // Where two parts have the same key, the later one wins, so the order of the spreads matters.
    return present({
      ...(await this.deviceToDto(loadParameters, share, shareDtos, parameterDatas, beaconFrequencyValue)),
      colorRgbCode: share?.colorRgbCode,
      ...this.airtimeToDto(),
      ...this.lastData.toDto(),
      ...pick(related, RELATED_FIELDS),
      ...pick(this, [...FIELDS, 'internalDropOffId', 'externalDropOffId', 'vhfBeaconTransmitterId', 'cameraId']),
      disableSync: related.desktopDevice?.disableSync,
    });
  }

  /** Reads for this one collar what a list reads for all of its collars at once. */
  async toDtoData(withoutParameter = false): Promise<CollarRelatedData> {
    // The promise is kept and used twice, for the share itself and for its notifications. The
    // share is thus read once, and the other queries do not wait for it.
    const ownShare = this.item.ownShare();
    // The names match the queries by position, so a query that is added or moved needs the same
    // change on both sides. If one query fails, the whole call fails.
    const [desktopDevice, share, notifications, deployments, schedules, fences, movebank, esri] = await Promise.all([
      SelectRowsQuery.oneById(DesktopDeviceEntity, this.id),
      ownShare,
      ownShare.then(SelectDtoQuery.notificationsByShare),
      this.readDeployments(),
      withoutParameter ? undefined : SelectDtoQuery.byKey(ScheduleEntity, ['collarId', this.id]),
      withoutParameter ? undefined : VirtualFenceRuleEntity.dtosOfCollar(this.id),
      SelectDtoQuery.own(MovebankEntity),
      SelectDtoQuery.own(EsriEntity),
    ]);
    // The forwarding settings are read without a collar id. `DataForwardingHelp` works out from
    // them the status of this one collar.
    return {
      desktopDevice,
      share,
      notifications,
      deployments,
      schedules,
      virtualFenceConstructionRules: fences,
      movebankForwardingStatus: DataForwardingHelp.movebankStatus(this.id, movebank),
      esriForwardingStatus: DataForwardingHelp.esriStatus(this.id, esri),
    };
  }

  async toDashboardDto(data?: ItemRelatedData): Promise<CollarDashboardDto> {
    // Given data decides even when it has no share: the share then stays undefined and is not
    // looked up. Deployments differ, as they are read whenever the data lacks them.
    const share = data ? data.share : await this.item.ownShare();
    // The joined row must be there, as there is no fallback for a missing one. The dashboard takes
    // four of its values, three of them under shorter names.
    const lastData = this.lastData.toDto();
    return present({
      id: this.id,
      ...(await this.item.toDto(share, data?.shareDtos)),
      color: share?.colorRgbCode,
      deployments: data?.deployments ?? (await this.readDeployments()),
      lastReception: lastData.lastReception,
      lastPosMainV: lastData.lastPositionMainVoltage,
      lastPosAcqTime: lastData.lastPositionAcquisitionTime,
      lastPosMortStatus: lastData.lastPositionMortalityStatus,
      comType: this.comType,
      deviceType: this.device.deviceType?.customerName,
      networkStatus: this.networkStatus,
    });
  }

  /**
   * Used by both records, so that the full one and the dashboard list the same deployments.
   */
  private readDeployments(): Promise<DeploymentDto[]> {
    return SelectDtoQuery.byKey(DeploymentEntity, ['collarId', this.id]);
  }
}
