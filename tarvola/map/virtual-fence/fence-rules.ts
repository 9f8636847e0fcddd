/*
 * Converts between the rules that a command carries and the fences edited on the map. A rule has
 * no flag for its side, so reading derives it from where the inside point lies, and writing drops
 * it again along with the name. Reading also removes repeated corners and fences with the same
 * key.
 */
import type { LatLngLiteral } from 'leaflet';
import type { CoordinateDto } from '#common/records/geometry';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { hasArea, isWithin, toWorld } from './fence-geometry';
import { distinctPoints, type FenceArea, fenceKey, type FencePolygon } from './fence-polygon';

export type FenceRules = readonly VirtualFenceConstructionRuleDto[];

export interface CommandWithFences {
  virtualFenceConstructionRules?: FenceRules | null;
}

export const toLatLng = ({ latitude, longitude }: CoordinateDto): LatLngLiteral => ({ lat: latitude, lng: longitude });
const toCoordinate = ({ lat, lng }: LatLngLiteral): CoordinateDto => ({ latitude: lat, longitude: lng });

function fencesOf({ virtualFenceConstructionRules }: CommandWithFences): Map<string, FencePolygon> {
  const fences = new Map<string, FencePolygon>();
  virtualFenceConstructionRules?.forEach((rule, index) => {
    const insidePoint = toLatLng(rule.insidePoint);
    const fencePoints = distinctPoints(rule.fencePoints.map(toLatLng));
    // With fewer than three corners there is no outline to test against, so the fence counts as
    // inside.
    const isPointInside = !hasArea(fencePoints) || isWithin(insidePoint, fencePoints);
    const fence = toWorld({ name: `Fence ${index + 1}`, isPointInside, insidePoint, fencePoints });
    const key = fenceKey(fence.insidePoint);
    // The first rule with a key wins, yet numbering follows the rules: if the second of three
    // repeats the first, Fence 1 and Fence 3 remain.
    if (!fences.has(key)) fences.set(key, fence);
  });
  return fences;
}

/** The fences that all of the commands have, told apart by their inside points. */
export function dataAsPolygonStructure(commands: readonly CommandWithFences[]): FencePolygon[] {
  // Names and outlines come from the first command; the others are only asked for the key. No
  // commands give an empty list, and a single one keeps all its fences.
  const [first = [], ...others] = commands.map(fencesOf);
  return [...first].filter(([key]) => others.every((fences) => fences.has(key))).map(([, fence]) => fence);
}

export function prepareVirtualFenceRules(fences: readonly FenceArea[]): VirtualFenceConstructionRuleDto[] {
  return fences.map(({ insidePoint, fencePoints }) => ({
    insidePoint: toCoordinate(insidePoint),
    fencePoints: fencePoints.map(toCoordinate),
  }));
}
