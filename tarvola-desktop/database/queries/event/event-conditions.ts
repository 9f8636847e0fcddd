import { ErrorEnum } from '#common/error.enum';
import { ExtendedMessageType, LogType, MortalityStatus } from '#common/records/enumerations/event';
import type { EventRequestDto } from '#common/records/events/event-request';
import { TimeUtil } from '#desktop/support/time.util';
import type { EventClass } from '../../entities/events/event-kinds';
import { PositionEntity } from '../../entities/events/position.entity';
import { TrapEventEntity } from '../../entities/events/trap-event.entity';
import { DeploymentEntity } from '../../entities/items/deployment.entity';
import { BuildQuery, type Condition } from '../build.query';
import { SelectBaseQuery } from '../select/select-base.query';

/** The column that places an event in time. */
export function timeKey(kind: EventClass): string {
  return kind === TrapEventEntity ? 'scts' : 'acquisitionTime';
}

/** Both bounds are inclusive and optional. */
export function timeSpan(column: string, start?: string, end?: string): Condition {
  const [from, until] = [start, end].map((text) => (text ? TimeUtil.fromString(text) : undefined));
  if (Number.isNaN(from) || Number.isNaN(until)) {
    throw ErrorEnum.INVALID_INPUT;
  }
  return between(column, from, until);
}

/** The filters of a normalised request, without its devices or animals. */
export function baseWheres(kind: EventClass, request: EventRequestDto): Condition[] {
  const oneOf = (column: string, values?: string[]) => BuildQuery.keyInArray(kind, column, values);
  const oneOfOrEmpty = (column: string, values: string[] | undefined, emptyValue: string) =>
    BuildQuery.orBracket(oneOf(column, values), values?.includes(emptyValue) ? BuildQuery.isNull(column) : undefined);
  return [
    BuildQuery.where('idData', '>', request.gtId),
    timeSpan('acquisitionTime', request.afterUTC, request.beforeUTC),
    timeSpan('scts', request.afterSCTS, request.beforeSCTS),
    timeSpan('downloadTs', request.afterDTS, request.beforeDTS),
    between('latitude', request.minLatitude, request.maxLatitude),
    between('longitude', request.minLongitude, request.maxLongitude),
    between('altitude', request.minAltitude, request.maxAltitude),
    request.showInvalidPositions === false ? BuildQuery.where('isValid', '=', true) : undefined,
    request.onlyLocal ? awaitsUpload() : undefined,
    request.doHideSystemLogs ? BuildQuery.where('logType', '=', LogType.TransmissionLog) : undefined,
    BuildQuery.where('vfEntered', '=', request.vfEntered),
    oneOf('originCode', request.originCodes),
    oneOf('fixType', request.fixTypeSearch),
    oneOf('status', request.statusSearch),
    oneOfOrEmpty('mortalityStatus', request.mortalityStatusCodes, MortalityStatus.NotAvailable),
    oneOfOrEmpty('extendedMessageType', request.extendedMessageTypes, ExtendedMessageType.Null),
  ];
}

export function awaitsUpload(): Condition {
  return BuildQuery.andBracket(BuildQuery.where('isLocal', '=', true), BuildQuery.where('isUploaded', '=', false));
}

/**
 * Whether the cloud may have the event already. It keeps what it is told first, so a position that is invalid only because
 * it lies in the future, as a slow clock sees it, waits until its time has come. Only within a year: with a clock that is
 * further off, no certificate is valid and nothing is sent, so it is the position that is wrong.
 */
export function isDue(kind: EventClass): Condition {
  if (kind !== PositionEntity) return undefined;
  const now = TimeUtil.now();
  return BuildQuery.orBracket(
    BuildQuery.where('isValid', '=', true),
    BuildQuery.isNull('acquisitionTime'),
    BuildQuery.where('acquisitionTime', '<=', now + TimeUtil.minutes(5)),
    BuildQuery.where('acquisitionTime', '>', now + TimeUtil.years(1)),
  );
}

/**
 * One condition for each sub-query: a single one for all devices, one for each device when only its latest events are
 * wanted, or one for each animal that has been deployed. A request without either list selects nothing.
 */
export async function brackets(kind: EventClass, { deviceIds, animalIds = [], lastX }: EventRequestDto) {
  if (deviceIds) {
    const groups = lastX ? deviceIds : [deviceIds];
    return deviceIds.length ? groups.map((ids) => BuildQuery.keyInArray(kind, 'idDevice', ids ?? [])) : [];
  }
  const deployments = animalIds.length
    ? await SelectBaseQuery.keyValuesMany(DeploymentEntity, [['animalId', animalIds]], { noJoins: true })
    : [];
  const byAnimal = Map.groupBy(deployments, ({ animalId }) => animalId);
  return animalIds
    .map((id) => BuildQuery.orBracket(...(byAnimal.get(id) ?? []).map((one) => deploymentBracket(kind, one))))
    .filter((bracket) => bracket !== undefined);
}

function deploymentBracket(kind: EventClass, { collarId, startDate, endDate }: DeploymentEntity): Condition {
  return BuildQuery.andBracket(
    BuildQuery.keyInArray(kind, 'idDevice', collarId ?? []),
    BuildQuery.where(timeKey(kind), '>=', startDate),
    BuildQuery.where(timeKey(kind), '<', endDate),
  );
}

function between(column: string, min?: number, max?: number): Condition {
  return BuildQuery.andBracket(BuildQuery.where(column, '>=', min), BuildQuery.where(column, '<=', max));
}
