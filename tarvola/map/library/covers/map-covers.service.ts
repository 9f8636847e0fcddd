import { afterNextRender, type DestroyRef, inject, Injectable, Injector } from '@angular/core';
import * as L from 'leaflet';
import { observeSize } from '#web/shared/layout/observe-size';
import { type Area, freeParts, grow, sizeOf, wayInto } from './areas';

/** Pixels around an open popup. */
const popupMargin = 5;
/** Pixels; they hold the scale at each zoom. */
const scaleSize = { width: 112, height: 44 };

/** What the pages lay over the maps. Fitted bounds, popups and the scale are shown beside it. */
@Injectable({ providedIn: 'root' })
export class MapCoversService {
  private readonly injector = inject(Injector);
  private readonly covers = new Set<HTMLElement>();
  private readonly maps = new Set<L.Map>();

  /** Holds until the owner ends. */
  add(cover: HTMLElement, owner: DestroyRef): void {
    const placeScales = () => this.maps.forEach((map) => this.placeScale(map));
    this.covers.add(cover);
    observeSize(cover, owner, placeScales);
    owner.onDestroy(() => {
      this.covers.delete(cover);
      placeScales();
    });
  }

  attach(map: L.Map): void {
    this.maps.add(map);
    map.on({
      unload: () => this.maps.delete(map),
      resize: () => this.placeScale(map),
      popupopen: ({ popup }) => this.afterRender(map, () => this.uncover(map, popup)),
    });
    this.placeScale(map);
  }

  /** In the free part that shows them largest, with the margin to the edges of the map and half of it to its covers. */
  fit(map: L.Map, bounds: L.LatLngBounds, margin: L.Point, options?: L.FitBoundsOptions): void {
    this.afterRender(map, () => {
      const size = map.getSize();
      const x = Math.min(margin.x, size.x / 4);
      const y = Math.min(margin.y, size.y / 4);
      const whole = { left: x, top: y, right: size.x - x, bottom: size.y - y };
      const zoomIn = (part: Area) => map.getBoundsZoom(bounds, false, size.subtract(sizeOf(part)));
      const [{ left, top, right, bottom } = whole] = freeParts(whole, this.coversOf(map, Math.min(x, y) / 2)).sort(
        (first, second) => zoomIn(second) - zoomIn(first),
      );
      map.fitBounds(bounds, {
        ...options,
        paddingTopLeft: [left, top],
        paddingBottomRight: [size.x - right, size.y - bottom],
      });
    });
  }

  private uncover(map: L.Map, popup: L.Popup): void {
    const [element, place] = [popup.getElement(), popup.getLatLng()];
    if (!element || !place || !popup.isOpen() || !popup.options.autoPan) return;
    const area = { ...this.areaOn(map, element), bottom: map.latLngToContainerPoint(place).y };
    const { x, y } = this.wayOut(map, grow(area, popupMargin));
    if (x || y) map.panBy([-x, -y]);
  }

  private placeScale(map: L.Map): void {
    const { y: bottom } = map.getSize();
    const area = { left: 0, top: bottom - scaleSize.height, right: scaleSize.width, bottom };
    const { x, y } = this.wayOut(map, area);
    const corner = map.getContainer().querySelector<HTMLElement>('.leaflet-bottom.leaflet-left');
    if (corner) corner.style.translate = `${x}px ${y}px`;
  }

  private wayOut(map: L.Map, area: Area): L.Point {
    const { x: right, y: bottom } = map.getSize();
    return wayInto(freeParts({ left: 0, top: 0, right, bottom }, this.coversOf(map)), area);
  }

  /** A dialog's map lies over what covers the page. */
  private coversOf(map: L.Map, distance = 0): Area[] {
    const dialogOf = (element: HTMLElement) => element.closest('[role="dialog"]');
    return [...this.covers]
      .filter((cover) => dialogOf(cover) === dialogOf(map.getContainer()))
      .map((cover) => grow(this.areaOn(map, cover), distance));
  }

  /** In the map's own pixels, which are smaller on the screen while its dialog is still growing. */
  private areaOn(map: L.Map, element: HTMLElement): Area {
    const { x, y, boundingClientRect: origin } = L.DomUtil.getScale(map.getContainer());
    const { left, top, right, bottom } = element.getBoundingClientRect();
    return {
      left: (left - origin.left) / x,
      top: (top - origin.top) / y,
      right: (right - origin.left) / x,
      bottom: (bottom - origin.top) / y,
    };
  }

  /** What the page lays over the map in answer to the same event is in place only then. The map may have gone. */
  private afterRender(map: L.Map, action: () => void): void {
    afterNextRender(() => this.maps.has(map) && action(), { injector: this.injector });
  }
}
