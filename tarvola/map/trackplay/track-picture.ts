import * as L from 'leaflet';
import { copiesWith } from '../library/items/date-line';
import { indexAt, type PlaybackTrack, pointAt } from './playback-track';

export const motionPane = 'motionPane';

/** A line is kept in pieces of so many segments, so that a frame touches only those at its two ends. */
const pieceLength = 100;

/** The line and the icon of one track during playback, on each copy of the world that shows some of it. */
export class TrackPicture extends L.LayerGroup {
  private readonly style: L.PolylineOptions;
  private readonly pieces = new Map<number, { line: L.Polyline; range: string }>();
  /** From the last position passed to the moving icon. */
  private readonly head: L.Polyline;
  private readonly worlds: readonly number[];
  private readonly markers: readonly L.Marker[];

  constructor(
    readonly track: PlaybackTrack,
    icon: L.Icon,
  ) {
    super();
    this.style = { color: track.color || 'yellow', weight: 3, opacity: 1, interactive: false, pane: motionPane };
    this.head = L.polyline([], this.style);
    this.worlds = [0, ...copiesWith(track.positions, ({ latlng }) => latlng.lng)];
    this.markers = this.worlds.map(() => L.marker([0, 0], { icon, interactive: false, keyboard: false }));
  }

  /** The positions within a range of time, with or without the icon on the last of them. Answers their points. */
  showRange(from: number, to: number, shown: { line: boolean; icon: boolean }): L.LatLng[] {
    const first = this.track.positions.findIndex(({ timestamp }) => timestamp >= from);
    const last = first < 0 ? -1 : indexAt(this.track, to);
    const points = this.track.positions.slice(first, last + 1).map(({ latlng }) => latlng);
    this.removeLayer(this.head);
    this.showLine(first, shown.line ? last : first);
    this.showIcon(shown.icon ? points.at(-1) : undefined);
    return points;
  }

  /**
   * The track played up to `time`, less the segments that ended before `visibleFrom`; without that, the icon alone.
   * Answers where the icon is while it moves.
   */
  showPlayed(time: number | undefined, visibleFrom: number | undefined): L.LatLng | undefined {
    const { track } = this;
    const last = time === undefined ? -1 : indexAt(track, time);
    const point = time !== undefined && time < track.endTime ? pointAt(track, time) : undefined;
    this.showLine(visibleFrom === undefined ? last : Math.max(0, indexAt(track, visibleFrom)), last);
    if (point && visibleFrom !== undefined)
      this.addLayer(this.head.setLatLngs(this.repeated([track.positions[last].latlng, point])));
    else this.removeLayer(this.head);
    this.showIcon(point);
    return point;
  }

  showIcon(point: L.LatLng | undefined): void {
    const places = point ? this.repeated([point]).flat() : [];
    for (const [index, marker] of this.markers.entries()) {
      if (point) this.addLayer(marker.setLatLng(places[index]));
      else this.removeLayer(marker);
    }
  }

  private repeated(points: readonly L.LatLng[]): L.LatLng[][] {
    return this.worlds.map((world) => points.map(({ lat, lng }) => L.latLng(lat, lng + 360 * world)));
  }

  private showLine(first: number, last: number): void {
    for (let start = 0; start < this.track.positions.length; start += pieceLength) {
      const from = Math.max(first, start);
      const to = Math.min(last, start + pieceLength);
      const range = from < to ? `${from}-${to}` : undefined;
      const piece = this.pieces.get(start);
      if (piece?.range === range) continue;
      if (piece) this.removeLayer(piece.line);
      this.pieces.delete(start);
      if (!range) continue;
      const points = this.track.positions.slice(from, to + 1).map(({ latlng }) => latlng);
      const line = L.polyline(this.repeated(points), this.style);
      this.pieces.set(start, { line, range });
      this.addLayer(line);
    }
  }
}
