/*
 * Runs one distance measurement at a time: `start` claims the shared drawing mode and opens a line
 * tool, a finished line gets a popup with its length, and `cleanUp` ends it all. Closing the
 * popup, switching off, stopping the tool or changing the map leads to that same clean-up.
 */
import { inject, Injectable, signal } from '@angular/core';
import * as L from 'leaflet';
import { DrawingManagerService } from '../shared/drawing-manager.service';
import { type DrawingTool, startDrawing } from '../shared/drawing-tool';

const lineStyle: L.PathOptions = { color: '#FFFF00', weight: 3, pane: 'drawPane' };

/** Lets the user draw a line and shows its length until the popup is closed. */
@Injectable({ providedIn: 'root' })
export class MapDistanceMeasurementService {
  private readonly drawingManager = inject(DrawingManagerService);
  private map?: L.Map;
  private tool?: DrawingTool;
  private line?: L.Polyline;

  /** Set after each measurement; the toolbar takes it back. */
  readonly measurementCompleted = signal(false);

  /** A measurement on the map before ends. */
  initialize(map: L.Map | undefined): void {
    if (map !== this.map) this.cleanUp();
    this.map = map;
  }

  distanceMeasurement(on: boolean): void {
    if (!on) {
      this.cleanUp();
    } else if (this.map && !this.drawingManager.activeDrawingMode()) {
      this.start(this.map);
    }
  }

  calculateDistance(points: readonly L.LatLng[]): number {
    // Because of `slice(1)`, `index` points to the predecessor: for A, B, C it adds A to B, then B
    // to C. Fewer than two points give 0.
    return points.slice(1).reduce((metres, point, index) => metres + points[index].distanceTo(point), 0);
  }

  formatDistance(metres: number): string {
    return metres < 1000 ? `Distance: ${metres.toFixed(2)} m` : `Distance: ${(metres / 1000).toFixed(2)} km`;
  }

  private start(map: L.Map): void {
    this.drawingManager.setActiveDrawingMode('distance-measurement');
    this.measurementCompleted.set(false);
    this.tool = startDrawing(map, {
      shape: 'Line',
      style: lineStyle,
      startTooltip: 'Click to start measuring',
      created: (points) => this.showLength(map, points),
      stopped: () => this.cleanUp(),
    });
  }

  private showLength(map: L.Map, points: L.LatLng[]): void {
    this.line = L.polyline(points, lineStyle)
      .addTo(map)
      .bindPopup(this.formatDistance(this.calculateDistance(points)), { closeOnClick: false })
      .openPopup()
      .on('popupclose', () => this.cleanUp());
  }

  private cleanUp(): void {
    // The tool marks a running measurement, so a repeated call neither signals completion nor
    // releases a drawing mode that another tool holds.
    if (!this.tool) return;
    this.tool.disable();
    // Removing the line closes its popup; with the listener still on, that would call this method
    // again halfway through.
    this.line?.off('popupclose').remove();
    this.tool = undefined;
    this.line = undefined;
    this.measurementCompleted.set(true);
    this.drawingManager.setActiveDrawingMode(undefined);
  }
}
