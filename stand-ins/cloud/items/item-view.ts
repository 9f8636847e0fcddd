import { ItemHelpGeneric } from '#common/channel/item-help-generic';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { DeploymentDto } from '#common/records/items/deployment';
import { deviceTypes } from '../../demo/catalogue/device-types';
import { parameterValue } from '../../demo/catalogue/parameters';
import type { Call } from '../route';
import type { CloudStore } from '../store/cloud-store';
import { duringDeployment } from '../store/event-query';
import type { StoredItem } from '../store/state';
import { deploymentsOf, roleOf, shareOf } from './access';
import { animalLastData, collarLastData, trapLastData } from './last-data';

type Fields = Partial<AnyItemDto>;

export function viewDeployment(store: CloudStore, deployment: DeploymentDto): DeploymentDto {
  return { ...deployment, animalName: store.item('animal', deployment.animalId)?.record.name };
}

function viewDeployments(store: CloudStore, kind: ItemTarget, id: number): DeploymentDto[] {
  return deploymentsOf(store, kind, id).map((deployment) => viewDeployment(store, deployment));
}

const notificationsOf = ({ state }: Call, id: number) => state.notificationRules.filter((rule) => rule.collarId === id);

function numberParameter(record: AnyItemDto, subsystem: number, identifier: number): number | undefined {
  return Number(parameterValue(record.parameterDataList, subsystem, identifier)) || undefined;
}

function deviceFields(record: AnyItemDto): Fields {
  const type = deviceTypes.find(({ id }) => id === record.deviceTypeId);
  return {
    deviceTypeCustomerName: type?.customerName,
    deviceTypeActivityChannelOrientations: type?.activityChannelOrientations,
    beaconFrequency: numberParameter(record, 4, 1),
  };
}

function collarFields(call: Call, { record }: StoredItem): Fields {
  const dropOffs = call.store.items('dropOff').filter((dropOff) => dropOff.record.collarId === record.id);
  const [internal, external] = ['INTERNAL', 'EXTERNAL'].map(
    (type) => dropOffs.find((dropOff) => dropOff.record.type === type)?.record,
  );
  return {
    ...collarLastData(call.store.events, record.id),
    deployments: viewDeployments(call.store, 'collar', record.id),
    notifications: notificationsOf(call, record.id),
    cameraId: numberParameter(record, 14, 2),
    internalDropOffId: internal?.id,
    externalDropOffId: external?.id,
    internalDropOffRadioFiringParameterData: parameterValue(internal?.parameterDataList, 16, 6),
    externalDropOffRadioFiringParameterData: parameterValue(external?.parameterDataList, 16, 6),
  };
}

function animalFields({ store, email }: Call, item: StoredItem): Fields {
  const deployments = viewDeployments(store, 'animal', item.record.id);
  const current = deployments.find(({ endDate }) => !endDate || Date.parse(endDate) > Date.now());
  return {
    ...animalLastData(store.events, deployments.map(duringDeployment)),
    deployments,
    accessOnlyFromCollar: !shareOf(item, email),
    networkStatus: current && store.item('collar', current.collarId)?.record.networkStatus,
  };
}

const fieldsOfKind: Partial<Record<ItemTarget, (call: Call, item: StoredItem) => Fields>> = {
  animal: animalFields,
  collar: collarFields,
  trap: (call, { record: { id } }) => ({
    ...trapLastData(call.store.events, id),
    notifications: notificationsOf(call, id),
  }),
};

/** An item as the calling user sees it. */
export function viewItem(call: Call, kind: ItemTarget, item: StoredItem, withParameterData = true): AnyItemDto {
  const { record } = item;
  const share = shareOf(item, call.email);
  return {
    ...record,
    role: roleOf(call, kind, record.id),
    label: share?.label,
    colorRgbCode: share?.colorRgbCode ?? record.colorRgbCode,
    shares: item.shares.map(({ email, role }) => ({ email, role })),
    requestedShares: item.requests,
    parameterDataList: withParameterData ? record.parameterDataList : undefined,
    ...(ItemHelpGeneric.isDevice(kind) && deviceFields(record)),
    ...fieldsOfKind[kind]?.(call, item),
  };
}
