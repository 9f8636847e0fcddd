/*
 * Reads map positions by collar or by animal through one builder, in which only the last part of
 * the path differs.
 */
import type { EventRequestDto } from '#common/records/events/event-request';
import type { MapPositionsDto } from '#common/records/events/position';
import { sendForList } from '../rest/send';

/**
 * The last argument names positions as a list inside each record.
 */
const read = (operation: string) => (request: EventRequestDto) =>
  sendForList<MapPositionsDto>(
    'post',
    `/web/events/gps/map/${operation}`,
    { body: request, abort: false, isRead: true },
    ['positions'],
  );

export const MapPositionApi = {
  getByCollar: read('get-data'),
  getByAnimal: read('get-data-by-animals'),
};
