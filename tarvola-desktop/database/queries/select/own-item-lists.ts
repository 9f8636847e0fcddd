import type { ItemTarget } from '#common/records/enumerations/item';
import type { AnimalDto } from '#common/records/items/animal';
import type { CollarDashboardDto } from '#common/records/items/dashboard';
import type { CollarDto, DropOffDto } from '#common/records/items/device';
import { IdentifierHardware } from '#desktop/device-facts/identifier.hardware';
import type { LoadParameters } from '../../entities/catalogue/device.entity';
import { DesktopDeviceEntity } from '../../entities/desktop/desktop-device.entity';
import { CollarEntity, type CollarRelatedData } from '../../entities/devices/collar.entity';
import { DropOffEntity } from '../../entities/devices/drop-off.entity';
import { EsriEntity } from '../../entities/forwarding/esri.entity';
import { MovebankEntity } from '../../entities/forwarding/movebank.entity';
import { NotificationRuleEntity } from '../../entities/forwarding/notification-rule.entity';
import { AnimalEntity } from '../../entities/items/animal.entity';
import { DeploymentEntity } from '../../entities/items/deployment.entity';
import type { ItemRelatedData } from '../../entities/items/item-kind';
import { ParameterDataEntity } from '../../entities/parameters/parameter-data.entity';
import { DataForwardingHelp } from '../../help/data-forwarding.help';
import { splitItemId } from '../../help/item-id';
import { ItemHelp } from '../../help/item.help';
import { releaseReader } from '../../help/parameter-values';
import { RoleHelp } from '../../help/role.help';
import { SelectRowsQuery } from '../select-rows.query';
import { fencesByCollar, schedulesByCollar } from './collar-schedules';
import { SelectCustomQuery } from './select-custom.query';
import { SelectDtoQuery } from './select-dto.query';
import { SelectShareQuery } from './select-share.query';

// These lists read every related table once and hand each row its share of the result.

export const parameterMode = (withoutParameter?: boolean): LoadParameters => (withoutParameter ? 'none' : 'remote');

export async function ownAnimals(): Promise<AnimalDto[]> {
  const related = await relatedData('animal');
  const animals = await SelectRowsQuery.byId(AnimalEntity, [...related.keys()]);
  return Promise.all(animals.map((animal) => animal.toDto(related.get(animal.id))));
}

export async function dashboardCollars(): Promise<CollarDashboardDto[]> {
  const related = await relatedData('collar');
  const collars = await SelectRowsQuery.byId(CollarEntity, [...related.keys()]);
  return Promise.all(collars.map((collar) => collar.toDashboardDto(related.get(collar.id))));
}

export async function ownDropOffs(withoutParameter?: boolean): Promise<DropOffDto[]> {
  const collars = await SelectRowsQuery.lazyByKey(CollarEntity);
  const related = await sharesOf('dropOff');
  const ids = [...related.keys()];
  const itemIds = ItemHelp.toItemIds(DropOffEntity, ids);
  const beacons = await SelectCustomQuery.parameterDatas(itemIds, ...IdentifierHardware.beaconFrequency());
  const valuesOf = withoutParameter ? undefined : await parameterValues(itemIds);
  const readRelease = await releaseReader();

  const dropOffs = await SelectRowsQuery.byId(DropOffEntity, ids);
  return Promise.all(
    dropOffs.map((dropOff) => {
      const carrier = collars.find((collar) =>
        [collar.internalDropOffId, collar.externalDropOffId].includes(dropOff.id),
      );
      return dropOff.toDto(parameterMode(withoutParameter), carrier?.id ?? 'noId', {
        ...related.get(dropOff.id),
        parameterDatas: valuesOf?.(dropOff.itemId),
        beaconFrequencyValue: beacons.get(dropOff.itemId) ?? '',
        readRelease,
      });
    }),
  );
}

export async function ownCollars(withoutParameter?: boolean): Promise<CollarDto[]> {
  const related = await relatedData('collar');
  const ids = [...related.keys()];
  const managedIds = ids.filter((id) => RoleHelp.isAtLeast(related.get(id)?.share, 'DATA_MANAGER'));

  const movebank = await SelectDtoQuery.own(MovebankEntity);
  const esri = await SelectDtoQuery.own(EsriEntity);
  const itemIds = ItemHelp.toItemIds(CollarEntity, ids);
  const beacons = await SelectCustomQuery.parameterDatas(itemIds, ...IdentifierHardware.beaconFrequency());
  const desktopDevices = Map.groupBy(await SelectRowsQuery.byId(DesktopDeviceEntity, ids), ({ id }) => id);
  const rules = await SelectDtoQuery.byKey(NotificationRuleEntity, ['deviceId', managedIds]);
  const rulesOf = Map.groupBy(rules, ({ collarId }) => collarId);
  const configurationOf = withoutParameter ? undefined : await configurations(ids);

  const collars = await SelectRowsQuery.byId(CollarEntity, ids);
  return Promise.all(
    collars.map((collar) =>
      collar.toDto(parameterMode(withoutParameter), {
        ...related.get(collar.id),
        movebankForwardingStatus: DataForwardingHelp.movebankStatus(collar.id, movebank),
        esriForwardingStatus: DataForwardingHelp.esriStatus(collar.id, esri),
        beaconFrequencyValue: beacons.get(collar.itemId) ?? '',
        desktopDevice: desktopDevices.get(collar.id)?.[0],
        notifications: rulesOf.get(collar.id),
        ...configurationOf?.(collar),
      }),
    ),
  );
}

/** The user's share and the visible shares of each of the user's items of the kind, by number. */
async function sharesOf(target: ItemTarget): Promise<Map<number, ItemRelatedData>> {
  const shares = await SelectShareQuery.owns(target);
  const shareDtos = await SelectShareQuery.dtosMap(target, shares);
  return new Map(
    shares.map((share) => {
      const [, id] = splitItemId(share.id);
      return [id, { share, shareDtos: shareDtos.get(id) ?? [] }];
    }),
  );
}

/** The shares and the deployments of each of the user's animals or collars, by number. */
async function relatedData(target: 'animal' | 'collar'): Promise<Map<number, ItemRelatedData>> {
  const related = await sharesOf(target);
  const column = `${target}Id` as const;
  const deployments = await SelectDtoQuery.byKey(DeploymentEntity, [column, [...related.keys()]]);
  const deploymentsOf = Map.groupBy(deployments, (deployment) => deployment[column]);
  related.forEach((data, id) => (data.deployments = deploymentsOf.get(id) ?? []));
  return related;
}

async function parameterValues(itemIds: readonly string[]): Promise<(itemId: string) => ParameterDataEntity[]> {
  const values = await SelectRowsQuery.lazyByKey(ParameterDataEntity, ['deviceId', itemIds]);
  const valuesOf = Map.groupBy(values, ({ deviceId }) => deviceId);
  return (itemId) => valuesOf.get(itemId) ?? [];
}

async function configurations(ids: readonly number[]): Promise<(collar: CollarEntity) => CollarRelatedData> {
  const valuesOf = await parameterValues(ItemHelp.toItemIds(CollarEntity, ids));
  const schedules = await schedulesByCollar(ids);
  const fences = await fencesByCollar(ids);
  return ({ id, itemId }) => ({
    parameterDatas: valuesOf(itemId),
    schedules: schedules.get(id),
    virtualFenceConstructionRules: fences.get(id),
  });
}
