import { setImmediate } from 'node:timers/promises';
import { sql } from 'kysely';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { EventRequestDto } from '#common/records/events/event-request';
import type { FixDto, MapPositionsDto, PositionDto, PositionSummaryDto } from '#common/records/events/position';
import { RoleEnum } from '#common/records/role';
import { ConvertUtil } from '#desktop/support/convert.util';
import { CollarDownloadEntity } from '../../entities/downloads/collar-download.entity';
import type { EventClass } from '../../entities/events/event-kinds';
import { PositionEntity } from '../../entities/events/position.entity';
import { splitItemId } from '../../help/item-id';
import { RequestHelp } from '../../help/request.help';
import { RoleHelp } from '../../help/role.help';
import { BuildQuery } from '../build.query';
import { SelectBaseQuery } from '../select/select-base.query';
import { SelectIdQuery } from '../select/select-id.query';
import { SelectShareQuery } from '../select/select-share.query';
import { awaitsUpload, isDue, timeSpan } from './event-conditions';
import { EventQueryService } from './event-query.service';

/** Small enough for the shell to answer other requests in between. */
const PORTION_ROWS = 2000;

/** Time texts; an absent bound leaves that side open. */
export type DateSpan = readonly [start?: string, end?: string];

/** Reads device events. The requests passed in stay unchanged. */
export class SelectEventQuery {
  /** `isMap` skips the ownership step; only a caller that took the items from the user's shares may set it. */
  static async dtos(kind: EventClass, request: EventRequestDto, isMap = false): Promise<AnyEventDto[]> {
    const normalised = { ...request };
    await (isMap ? EventQueryService._set(kind, normalised) : EventQueryService.set(kind, normalised));
    const rows = RequestHelp.isEmpty(normalised) ? [] : await EventQueryService.raw(kind, normalised);
    return rows.map((row) => kind.rawToDto(row));
  }

  /** Every event that the request selects, whatever its page, for a result that may be too long for one answer. */
  static async *portions(kind: EventClass, request: EventRequestDto): AsyncGenerator<AnyEventDto[]> {
    const normalised = { ...request, count: 0 };
    await EventQueryService.set(kind, normalised);
    if (!RequestHelp.isEmpty(normalised)) {
      for await (const rows of EventQueryService.portions(kind, normalised, PORTION_ROWS)) {
        yield rows.map((row) => kind.rawToDto(row));
      }
    }
  }

  static async count(kind: EventClass, request: EventRequestDto): Promise<number> {
    const normalised = { ...request };
    await EventQueryService.setCount(kind, normalised);
    return RequestHelp.isEmpty(normalised) ? 0 : EventQueryService.count(kind, normalised);
  }

  /** One entry for each of the user's animals or collars in the request. */
  static async mapPositions(request: EventRequestDto): Promise<MapPositionsDto[]> {
    const entries: MapPositionsDto[] = [];
    for (const share of await RequestHelp.mapShares(request)) {
      const [, id] = splitItemId(share.id);
      const positions = await SelectEventQuery.dtos(PositionEntity, RequestHelp.toMap(request, id), true);
      positions.forEach((position) => delete position.isSynced);
      entries.push(ConvertUtil.deleteEmpty({ id, name: share.item?.name, color: share.colorRgbCode, positions }));
      // SQLite works synchronously; this lets the shell answer between the tracks.
      await setImmediate();
    }
    return entries;
  }

  /** The device's local events that wait for their upload. */
  static upload<Kind extends EventClass>(kind: Kind, deviceId: number) {
    return SelectBaseQuery.byWheres(kind, [BuildQuery.keyInArray(kind, 'idDevice', [deviceId]), awaitsUpload()]);
  }

  /** The keys of those whose time has come. They fit into the memory however many wait. */
  static async uploadKeys(kind: EventClass, deviceId: number): Promise<string[]> {
    const conditions = [BuildQuery.keyInArray(kind, 'idDevice', [deviceId]), awaitsUpload(), isDue(kind)];
    const from = SelectBaseQuery.from(kind, conditions);
    const rows = await SelectBaseQuery.raw(kind, sql<{ composite: string }>`select composite ${from}`);
    return rows.map(({ composite }) => composite);
  }

  /** Those of the devices that have an event of the kind to upload, if only later. */
  static async waitingDeviceIds(kind: EventClass, deviceIds: readonly number[]): Promise<number[]> {
    const from = SelectBaseQuery.from(kind, [BuildQuery.keyInArray(kind, 'idDevice', deviceIds), awaitsUpload()]);
    const rows = await SelectBaseQuery.raw(kind, sql<{ idDevice: number }>`select distinct "idDevice" ${from}`);
    return rows.map(({ idDevice }) => idDevice);
  }

  /** The devices with events of the kind that were read or imported here, and that the cloud does not have. */
  static async deviceIdsOnlyHere(kind: EventClass): Promise<number[]> {
    const from = SelectBaseQuery.from(kind, [BuildQuery.isNull('idData'), BuildQuery.where('isLocal', '=', true)]);
    const rows = await SelectBaseQuery.raw(kind, sql<{ idDevice: number }>`select distinct "idDevice" ${from}`);
    return rows.map(({ idDevice }) => idDevice);
  }

  /** Any one of the devices that has an event of the kind to upload now. */
  static async findUploadDeviceId(kind: EventClass, deviceIds: readonly number[]): Promise<number | undefined> {
    const conditions = [BuildQuery.keyInArray(kind, 'idDevice', deviceIds), awaitsUpload(), isDue(kind)];
    const rows = deviceIds.length ? await SelectBaseQuery.byWheres(kind, conditions, { limit: 1 }) : [];
    return rows.at(0)?.idDevice;
  }

  /** The collars that are marked for upload and whose data the user manages. */
  static async findUploadDeviceIds(): Promise<number[]> {
    const managed = await SelectShareQuery.ownIds('collar', ...RoleHelp.allHigher(RoleEnum.READER));
    return SelectIdQuery.byKey(CollarDownloadEntity, ['id', managed], ['doUpload', true]);
  }

  /** The collar's valid positions inside any of the spans, oldest first. */
  static async positions(collarId: number, ...spans: DateSpan[]): Promise<FixDto[]> {
    if (spans.length === 0) {
      return [];
    }
    const from = validPositions(collarId, spans);
    const rows = await SelectBaseQuery.raw(PositionEntity, sql<object>`select * ${from} order by "acquisitionTime"`);
    return rows.map((row): PositionDto => PositionEntity.rawToDto(row)).filter(isFix);
  }

  static async positionSummary(
    collarId: number,
    start?: string,
    end?: string,
  ): Promise<PositionSummaryDto | undefined> {
    const [{ first, last, ...summary }] = await SelectBaseQuery.raw(
      PositionEntity,
      sql<PositionSummaryDto & { first: number; last: number }>`
        select count(*) as count, min("acquisitionTime") as first, max("acquisitionTime") as last,
          min(latitude) as "minLat", max(latitude) as "maxLat", min(longitude) as "minLon", max(longitude) as "maxLon"
        ${validPositions(collarId, [[start, end]])}`,
    );
    const dates = { startDate: ConvertUtil.timeToString(first), endDate: ConvertUtil.timeToString(last) };
    return summary.count > 0 ? ConvertUtil.deleteEmpty({ ...summary, ...dates }) : undefined;
  }
}

function validPositions(collarId: number, spans: readonly DateSpan[]) {
  return SelectBaseQuery.from(PositionEntity, [
    BuildQuery.keyInArray(PositionEntity, 'idDevice', [collarId]),
    BuildQuery.where('isValid', '=', true),
    BuildQuery.orBracket(...spans.map(([start, end]) => timeSpan('acquisitionTime', start, end))),
  ]);
}

function isFix(position: PositionDto): position is FixDto {
  return position.acquisitionTime !== undefined && position.latitude !== undefined && position.longitude !== undefined;
}
