/** A point on the map, in decimal degrees. */
export interface CoordinateDto {
  latitude: number;
  longitude: number;
}

export type Vector3 = [x: number, y: number, z: number];
