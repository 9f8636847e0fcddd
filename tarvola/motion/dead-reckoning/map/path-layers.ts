import * as L from 'leaflet';
import type { CollarTrack } from '../geometry/collar-track';
import { type DriftLine, nearestOnLine, type PathLine } from '../geometry/path-line';
import { buildSpeedLines } from '../geometry/speed-classes';
import { driftColor, haloWidth, metresBetween, pathPane, plainPathColor, toLatLng } from './map-look';
import { type CollarPoint, findOtherCollarPointsAtTime, pathTooltip } from './path-tooltip';

export interface PathLook {
  /** The bounds of the speed classes; absent while the paths are not coloured by speed. */
  speedThresholds?: readonly number[];
  /** The paths step back behind a running playback. */
  isFaded: boolean;
}

export interface PathListeners {
  /** True where the pointer belongs to something else: a fix, or a drawing tool. */
  yieldsAt(event: L.LeafletMouseEvent): boolean;
  onYieldedClick(event: L.LeafletMouseEvent): void;
  onTimeClick(time: number): void;
}

const picture = { pane: pathPane, interactive: false };
/** Lines are too thin to hit, so an invisible band over each takes the pointer. */
const band = (weight: number) => ({ pane: pathPane, weight, opacity: 0 });

const latLngsOf = (lines: readonly PathLine[]) => lines.map((line) => line.map(toLatLng));

/** Makes the layers of paths and drift lines for one map, and answers the pointer on them. */
export class PathLayers {
  private readonly tooltip = L.tooltip({ direction: 'top', offset: [0, -12] });
  private readonly syncMarkers = L.layerGroup();

  constructor(
    private readonly map: L.Map,
    private readonly listeners: PathListeners,
  ) {}

  paths(tracks: readonly CollarTrack[], { speedThresholds, isFaded }: PathLook): L.LayerGroup {
    const halos = (tracks.some(({ isCompare }) => isCompare) ? tracks : []).map(({ lines, collarColor }) =>
      L.polyline(latLngsOf(lines), {
        ...picture,
        color: collarColor,
        weight: haloWidth,
        opacity: isFaded ? 0.26 : 0.85,
      }),
    );
    const segments = tracks.flatMap((track) => track.segments);
    const strokes = speedThresholds
      ? buildSpeedLines(segments, speedThresholds).map(({ lines, color }) =>
          L.polyline(latLngsOf(lines), { ...picture, color, weight: 3.5, opacity: isFaded ? 0.3 : 0.95 }),
        )
      : tracks.map((track) =>
          L.polyline(latLngsOf(track.lines), {
            ...picture,
            color: plainPathColor(track),
            weight: 2,
            dashArray: '2 5',
            opacity: isFaded ? 0.3 : 0.9,
          }),
        );
    const bands = tracks.flatMap((track) => track.lines.map((line) => this.pathBand(tracks, track, line)));
    return L.layerGroup([...halos, ...strokes, ...bands]).on('remove', () => this.endHover());
  }

  drift(lines: readonly DriftLine[]): L.LayerGroup {
    const layers = lines.flatMap(({ skipped, onPath }) => {
      const ends = [toLatLng(skipped), toLatLng(onPath)];
      return [
        L.polyline(ends, { ...picture, color: driftColor, weight: 3, opacity: 0.8 }),
        L.polyline(ends, band(15))
          .bindTooltip(`Drift: ${metresBetween(skipped, onPath).toFixed(2)} m`, { sticky: true })
          .on('click', (event) => this.listeners.yieldsAt(event) && this.listeners.onYieldedClick(event)),
      ];
    });
    return L.layerGroup(layers);
  }

  private pathBand(tracks: readonly CollarTrack[], track: CollarTrack, line: PathLine): L.Polyline {
    const nearestTo = (event: L.LeafletMouseEvent) =>
      this.listeners.yieldsAt(event)
        ? undefined
        : nearestOnLine(line, { latitude: event.latlng.lat, longitude: event.latlng.lng });

    return L.polyline(line.map(toLatLng), band(18)).on({
      mouseout: () => this.endHover(),
      mousemove: (event) => {
        const nearest = nearestTo(event);
        if (!nearest) return this.endHover();
        const hovered = { track, point: nearest.point };
        const others = findOtherCollarPointsAtTime(tracks, hovered);
        this.updateSyncTimeMarkers(hovered, others);
        this.tooltip
          .setLatLng(event.latlng)
          .setContent(pathTooltip(hovered, nearest.segment, others))
          .addTo(this.map);
      },
      click: (event) => {
        const nearest = nearestTo(event);
        if (!nearest) return this.listeners.onYieldedClick(event);
        // The straight GPS track often lies right under the path, and must not take the click as well.
        L.DomEvent.stopPropagation(event);
        this.listeners.onTimeClick(nearest.point.time);
      },
    });
  }

  /** Shows where the other collars were at the hovered time. */
  private updateSyncTimeMarkers(hovered: CollarPoint, others: readonly CollarPoint[]): void {
    this.syncMarkers.clearLayers().addTo(this.map);
    for (const { track, point } of others) {
      const ends = [toLatLng(hovered.point), toLatLng(point)];
      const fill = { fillColor: track.collarColor, fillOpacity: 1 };
      this.syncMarkers
        .addLayer(L.polyline(ends, { ...picture, color: '#fff', weight: 2, dashArray: '4 4', opacity: 0.9 }))
        .addLayer(L.circleMarker(ends[1], { ...picture, ...fill, radius: 7, color: '#fff', weight: 2.5 }));
    }
  }

  private endHover(): void {
    this.syncMarkers.remove();
    this.tooltip.remove();
  }
}
