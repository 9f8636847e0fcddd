import type { EventRequestDto } from '#common/records/events/event-request';
import { ConvertUtil } from '#desktop/support/convert.util';
import { SelectShareQuery } from '../queries/select/select-share.query';

interface Marker {
  gtId: number;
}

/** Tests on event requests, and the requests that the synchronisation sends to the cloud. */
export class RequestHelp {
  static isAnimal(request: EventRequestDto): boolean {
    return request.animalIds != null;
  }

  static isEmpty(request: EventRequestDto): boolean {
    return request.animalIds?.length === 0 || request.deviceIds?.length === 0;
  }

  /**
   * A copy for one item of `mapShares`. It names only that item: an animal's number must never be taken for the
   * number of a collar, which may be somebody else's.
   */
  static toMap(request: EventRequestDto, id: number): EventRequestDto {
    const { animalIds, deviceIds, ...filters } = request;
    return RequestHelp.isAnimal(request) ? { ...filters, animalIds: [id] } : { ...filters, deviceIds: [id] };
  }

  /** The user's shares of the request's animals, or else of its collars; of all collars when it names neither. */
  static mapShares({ animalIds, deviceIds }: EventRequestDto) {
    return animalIds
      ? SelectShareQuery.owns('animal', animalIds)
      : SelectShareQuery.owns('collar', deviceIds ?? undefined);
  }

  static base(): EventRequestDto {
    return { orderBy: 'idData', orderDirection: 'desc', page: 0, count: 0, showInvalidPositions: true };
  }

  /** For the markers of devices that share one `gtId`. */
  static fromBundle(markers: readonly (Marker & { id: number })[]): EventRequestDto {
    return { deviceIds: markers.map(({ id }) => id), gtId: markers[0].gtId, ...RequestHelp.base() };
  }

  static fromDeploymentBundle(entries: readonly { meta: Marker; animalId: number }[]): EventRequestDto {
    const animalIds = [...new Set(entries.map(({ animalId }) => animalId))];
    return { animalIds, gtId: entries[0].meta.gtId, ...RequestHelp.base() };
  }

  static fromDeploymentMeta(
    meta: Marker & { startDate?: number; endDate?: number },
    animalId: number,
  ): EventRequestDto {
    return ConvertUtil.deleteEmpty({
      animalIds: [animalId],
      gtId: meta.gtId,
      afterUTC: ConvertUtil.timeToString(meta.startDate),
      beforeUTC: ConvertUtil.timeToString(meta.endDate),
      ...RequestHelp.base(),
    });
  }
}
