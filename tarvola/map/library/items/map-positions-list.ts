import type { MapPositionsDto, PositionDto } from '#common/records/events/position';
import type { CoordinateDto } from '#common/records/geometry';
import type { AnimalSpeciesDto } from '#common/records/items/animal';

/** What a page hands to a map for one item. The positions come newest first. */
export interface MapPositionsList extends MapPositionsDto {
  /** Only dots: no track, no rings and no species icon. */
  hideTrack?: boolean;
}

/** By item id. Compared by identity: another map object redraws every item. */
export type SpeciesMap = ReadonlyMap<number, AnimalSpeciesDto>;

export type LocatedPosition = PositionDto & CoordinateDto;

export function isLocated<Place extends Partial<CoordinateDto>>(position: Place): position is Place & CoordinateDto {
  return position.latitude != null && position.longitude != null;
}
