import * as L from 'leaflet';
import { nearestLongitude } from '../library/items/date-line';
import { pointsOf } from '../shared/drawing-tool';
import { distinctPoints, type FencePolygon } from './fence-polygon';

export const fencePane = 'virtualFencePane';

const areaStyle: L.PathOptions = { fillColor: '#1a79ff', fillOpacity: 0.2, pane: fencePane };

/** With the copies that the map repeats to both sides. */
const world: L.LatLngTuple[] = [
  [-90, -540],
  [-90, 540],
  [90, 540],
  [90, -540],
];

const introductionTime = 4000;

/**
 * One fence on the map: its outline, and for an outside-area fence the tint over the rest of the world. It shows on that
 * copy of the world which is nearest to the view, as the positions near the date line can be drawn on either side.
 */
export class FenceShape extends L.FeatureGroup {
  private readonly outline: L.Polygon;
  private readonly overlay = L.polygon([], { ...areaStyle, stroke: false, interactive: false });

  constructor(private readonly fence: FencePolygon) {
    super();
    this.outline = L.polygon(fence.fencePoints, { ...areaStyle, pmIgnore: false })
      // The click goes on to the map, so that a position within the fence opens its own popup instead.
      .on('click', ({ latlng }) => this.openName(latlng))
      .on('pm:markerdrag pm:edit', () => this.fitOverlay());
    this.addLayer(this.outline);
    this.showArea(fence.isPointInside);
  }

  /** The outline as it stands, with the corners that the user has moved. */
  ring(): L.LatLngLiteral[] {
    return distinctPoints(pointsOf(this.outline));
  }

  showArea(isPointInside: boolean): void {
    this.outline.setStyle({ fillOpacity: isPointInside ? areaStyle.fillOpacity : 0 });
    if (isPointInside) {
      this.removeLayer(this.overlay);
    } else {
      this.fitOverlay();
      this.addLayer(this.overlay);
      this.overlay.bringToBack();
    }
  }

  startEditing(): void {
    // Its name would lie over the corners.
    this._map?.closePopup();
    if (this._map) this.outline.pm.enable({ snappable: false, removeLayerBelowMinVertexCount: false });
  }

  override onAdd(map: L.Map): this {
    super.onAdd(map);
    this.followView(map);
    return this;
  }

  override getEvents(): Record<string, L.LeafletEventHandlerFn> {
    return { moveend: ({ target }) => this.followView(target) };
  }

  override onRemove(map: L.Map): this {
    this.outline.pm?.disable();
    super.onRemove(map);
    return this;
  }

  /** Shows the name for a moment. */
  introduce(): void {
    const popup = this.openName(this.outline.getBounds().getCenter());
    setTimeout(() => popup.remove(), introductionTime);
  }

  private followView(map: L.Map): void {
    const { lng } = this.outline.getBounds().getCenter();
    const distance = nearestLongitude(lng, map.getCenter().lng) - lng;
    if (distance === 0) return;
    this.outline.setLatLngs(this.ring().map((corner) => ({ ...corner, lng: corner.lng + distance })));
    // The handles of its corners follow only when they are made anew.
    if (this.outline.pm?.enabled()) this.startEditing();
    this.fitOverlay();
  }

  private openName(latlng: L.LatLng): L.Popup {
    const name = document.createElement('b');
    name.textContent = this.fence.name;
    const popup = L.popup({ autoPan: false }).setLatLng(latlng).setContent(name);
    this.once('remove', () => popup.remove());
    return this._map ? popup.openOn(this._map) : popup;
  }

  private fitOverlay(): void {
    this.overlay.setLatLngs([world, pointsOf(this.outline)]);
  }
}
