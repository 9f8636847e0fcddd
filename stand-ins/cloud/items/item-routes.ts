import { ItemHelpGeneric } from '#common/channel/item-help-generic';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { AnimalDashboardDto, CollarDashboardDto, DashboardItemDto } from '#common/records/items/dashboard';
import { type Call, ID, type Route } from '../route';
import { requireItem, visibleItems } from './access';
import { createItem, deleteItems, updateItem } from './item-changes';
import { pathWords } from './item-kinds';
import { viewItem } from './item-view';

function listItems(call: Call, kind: ItemTarget): AnyItemDto[] {
  const ids = new Set(call.ids('deviceIdsFilter'));
  return visibleItems(call, kind)
    .filter(({ record }) => ids.size === 0 || ids.has(record.id))
    .map((item) => viewItem(call, kind, item, call.flag('withParameterData')));
}

function readAndUpdate(base: string, kind: ItemTarget): Route[] {
  return [
    ['GET', base, (call) => listItems(call, kind)],
    ['GET', `${base}/${ID}`, (call) => viewItem(call, kind, requireItem(call, kind, call.id))],
    ['PUT', `${base}/${ID}`, (call) => viewItem(call, kind, updateItem(call, kind))],
  ];
}

function userRoutes(kind: ItemTarget): Route[] {
  const base = `/user/${pathWords[kind]}`;
  const remove = (call: Call) => {
    deleteItems(call, kind, [call.id]);
    return { id: call.id };
  };
  const routes: Route[] = [...readAndUpdate(base, kind), ['DELETE', `${base}/${ID}`, remove]];
  if (!ItemHelpGeneric.isDevice(kind))
    routes.push(['POST', base, (call) => viewItem(call, kind, createItem(call, kind))]);
  return routes;
}

function deleteAnimals(call: Call) {
  const ids = call.list<number>();
  deleteItems(call, 'animal', ids);
  return ids.map((id) => ({ id }));
}

function dashboardItem(item: AnyItemDto): DashboardItemDto {
  const { id, name, label, role, shares, deployments, lastReception, networkStatus, lastPosition } = item;
  return {
    id,
    name,
    label,
    role,
    shares,
    deployments,
    lastReception,
    networkStatus,
    color: item.colorRgbCode,
    lastPosAcqTime: lastPosition?.acquisitionTime ?? item.lastPositionAcquisitionTime,
    lastPosMainV: lastPosition?.mainVoltage ?? item.lastPositionMainVoltage,
    lastPosMortStatus: lastPosition?.mortalityStatus ?? item.lastPositionMortalityStatus,
  };
}

function collarDashboard(collar: AnyItemDto): CollarDashboardDto {
  return { ...dashboardItem(collar), comType: collar.comType, deviceType: collar.deviceTypeCustomerName };
}

function animalDashboard(animal: AnyItemDto): AnimalDashboardDto {
  const { description, animalSex, accessOnlyFromCollar, dateOfDeath, animalSpeciesId } = animal;
  return { ...dashboardItem(animal), description, animalSex, accessOnlyFromCollar, dateOfDeath, animalSpeciesId };
}

export const itemRoutes: Route[] = [
  ...ItemHelpGeneric.all().flatMap(userRoutes),
  ...ItemHelpGeneric.device().flatMap((kind) => readAndUpdate(`/web/devices/${pathWords[kind]}`, kind)),
  ['POST', '/user/animals/multiple/deletion', deleteAnimals],
  ['GET', '/web/animals', (call) => listItems(call, 'animal')],
  ['GET', '/web/animals/dashboard', (call) => listItems(call, 'animal').map(animalDashboard)],
  ['GET', '/web/devices/collars/dashboard', (call) => listItems(call, 'collar').map(collarDashboard)],
];
