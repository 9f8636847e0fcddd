import { clamp } from '#common/clamp';
import type { PositionDto } from '#common/records/events/position';
import { enumLabels } from '#web/shared/format/enum-labels';
import { mortalityIconAddress, speciesIconAddress } from '../icons/icon-images';
import { isLocated, type LocatedPosition, type MapPositionsList } from './map-positions-list';

/**
 * One item, ready to be painted. Its marks are indexes into `positions`, `x` and `y`, so that a million positions cost
 * two number arrays and no records.
 */
export interface RenderedMapItem {
  source: MapPositionsList;
  color: string;
  /** The located positions, oldest first. */
  positions: readonly LocatedPosition[];
  /** Web Mercator, from 0 to 1 across the world; y grows southwards. */
  x: Float64Array;
  y: Float64Array;
  hasTrack: boolean;
  /** The positions that are no endpoints: from `start` up to, but without, `end`. */
  dots: { start: number; end: number };
  endpoints: readonly { index: number; isNewest: boolean }[];
  /** Where the animal was first reported dead after being alive. */
  mortality: { indexes: readonly number[]; icon: string };
  species?: { index: number; icon: string };
}

export type UnifiedCanvasData = readonly RenderedMapItem[];

const defaultColor = '#0000ff';
const maxLatitude = 85.0511287798;

export function mercatorX(longitude: number): number {
  return longitude / 360 + 0.5;
}

export function longitudeAt(x: number): number {
  return (x - 0.5) * 360;
}

export function mercatorY(latitude: number): number {
  const sine = Math.sin((clamp(latitude, -maxLatitude, maxLatitude) * Math.PI) / 180);
  return 0.5 - Math.log((1 + sine) / (1 - sine)) / (4 * Math.PI);
}

function isMortalityOnset(position: PositionDto, older: PositionDto | undefined): boolean {
  if (enumLabels.mortalityStatusShort(position.mortalityStatus) !== 'Dead') return false;
  return !older || ['Alive', 'N/A'].includes(enumLabels.mortalityStatusShort(older.mortalityStatus));
}

export function buildRenderedMapItem(source: MapPositionsList, speciesSvg?: string): RenderedMapItem {
  const all = source.positions;
  const positions: LocatedPosition[] = [];
  const onsets: number[] = [];
  const x = new Float64Array(all.length);
  const y = new Float64Array(all.length);
  for (let index = all.length - 1; index >= 0; index--) {
    const position = all[index];
    if (!isLocated(position)) continue;
    if (isMortalityOnset(position, all[index + 1])) onsets.push(positions.length);
    x[positions.length] = mercatorX(position.longitude);
    y[positions.length] = mercatorY(position.latitude);
    positions.push(position);
  }

  // An end without coordinates has no ring; its neighbour does not take its place.
  const last = positions.length - 1;
  const hasTrack = !source.hideTrack && last >= 0;
  const hasNewest = hasTrack && isLocated(all[0]);
  const hasOldest = hasTrack && all.length > 1 && isLocated(all[all.length - 1]);
  const color = source.color ? source.color.replace(/^(?=[\da-f]{6}$)/i, '#') : defaultColor;
  return {
    source,
    color,
    positions,
    x: x.subarray(0, positions.length),
    y: y.subarray(0, positions.length),
    hasTrack,
    dots: { start: hasOldest ? 1 : 0, end: hasNewest ? last : last + 1 },
    endpoints: [
      ...(hasOldest ? [{ index: 0, isNewest: false }] : []),
      ...(hasNewest ? [{ index: last, isNewest: true }] : []),
    ],
    mortality: { indexes: onsets, icon: mortalityIconAddress(color) },
    species: hasNewest && speciesSvg ? { index: last, icon: speciesIconAddress(speciesSvg, source.color) } : undefined,
  };
}

export function isEndpoint({ dots }: RenderedMapItem, index: number): boolean {
  return index < dots.start || index >= dots.end;
}
