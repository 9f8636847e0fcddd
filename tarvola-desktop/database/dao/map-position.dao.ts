import type { EventRequestDto } from '#common/records/events/event-request';
import type { MapPositionsDto } from '#common/records/events/position';
import { Check } from '../checks/check';
import { SelectEventQuery } from '../queries/event/select-event.query';

/** One track for each of the user's collars or animals in the request. */
export class MapPositionDao {
  static async getByCollar(request: EventRequestDto): Promise<MapPositionsDto[]> {
    Check.request.collar(request);
    return SelectEventQuery.mapPositions(request);
  }

  static async getByAnimal(request: EventRequestDto): Promise<MapPositionsDto[]> {
    Check.request.animal(request);
    return SelectEventQuery.mapPositions(request);
  }
}
