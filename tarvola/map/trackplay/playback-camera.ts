/*
 * Keeps a map on points that move. `follow` takes the current points, reduces them to their
 * centroid, smooths it with the targets it remembers and pans only if the result is far enough
 * from where the map is heading. `fit` shows whole tracks at once and forgets those targets, so
 * that the old place no longer pulls on the view.
 */
import * as L from 'leaflet';
import type { MapCoversService } from '../library/covers/map-covers.service';
import { boundsAround, nearestLongitude } from '../library/items/date-line';

const rememberedTargets = 10;
/** Pixels; nearer targets are not worth a pan. */
const leastPanDistance = 80;
const normalSpeed = 43_200;

/**
 * Needs at least one point, as dividing by a weight of 0 gives NaN. With the weights 1 and 2,
 * latitudes 1 and 4 give 9 / 3 = 3.
 */
function weightedMean(points: readonly L.LatLng[], weightAt: (index: number) => number): L.LatLng {
  const sum = (value: (point: L.LatLng) => number) =>
    points.reduce((total, point, index) => total + value(point) * weightAt(index), 0);
  const weight = sum(() => 1);
  return L.latLng(sum(({ lat }) => lat) / weight, sum(({ lng }) => lng) / weight);
}

export const calculateCentroid = (points: readonly L.LatLng[]) => weightedMean(points, () => 1);

/** Of targets listed oldest first, the newer ones weigh more. */
export const smoothTargetLocation = (targets: readonly L.LatLng[]) => weightedMean(targets, (index) => index + 1);

/** Moves a map after the playback's icons. */
export class PlaybackCamera {
  private targets: L.LatLng[] = [];
  private lastPan?: { target: L.LatLng; endsAt: number };

  constructor(
    private readonly map: L.Map,
    private readonly covers: MapCoversService,
  ) {}

  fit(tracks: readonly L.LatLng[][], margin: number): void {
    const parts = tracks.filter(({ length }) => length > 0).map((points) => L.latLngBounds(points));
    if (parts.length === 0) return;
    this.targets = [];
    this.covers.fit(this.map, boundsAround(parts), L.point(margin, margin), { maxZoom: 18, animate: false });
  }

  follow(points: readonly L.LatLng[], speed: number): void {
    if (points.length === 0) return;
    const { lng: middle } = this.map.getCenter();
    const inView = ({ lat, lng }: L.LatLng) => L.latLng(lat, nearestLongitude(lng, middle));
    // The older targets are shifted anew because the centre may have moved. Unshifted, 179 and
    // -179 would average to 0, on the far side of the world.
    this.targets = [...this.targets.map(inView), calculateCentroid(points.map(inView))].slice(-rememberedTargets);
    const target = smoothTargetLocation(this.targets);
    // A pan that is started anew in every frame never gets going.
    const heading =
      this.lastPan && performance.now() < this.lastPan.endsAt ? this.lastPan.target : this.map.getCenter();
    if (this.getDistanceInPixels(target, heading) < leastPanDistance) return;
    // One second at normal speed, 3 at six times that, and at most 5 from eleven times on.
    const duration = 1 + 4 * Math.min((speed / normalSpeed - 1) / 10, 1);
    this.lastPan = { target, endsAt: performance.now() + duration * 1000 };
    this.map.panTo(target, { animate: true, duration });
  }

  private getDistanceInPixels(first: L.LatLng, second: L.LatLng): number {
    return this.map.latLngToContainerPoint(first).distanceTo(this.map.latLngToContainerPoint(second));
  }
}
