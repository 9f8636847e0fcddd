// Stands in for the map provider's script. It offers what the Leaflet plug-in for that provider uses, and lays the
// stand-in's own tiles, as pictures, into the element that it is given.
{
  const tilesAddress = new URL('/maps/tiles/', document.currentScript.src).href;
  const tileSize = 256;

  class LatLng {
    constructor(lat, lng) {
      Object.assign(this, { lat: () => lat, lng: () => lng });
    }
  }

  /** In tiles from the top left corner of the world. */
  function project(latLng, zoom) {
    const [lat, lng] = [latLng.lat(), latLng.lng()];
    const sine = Math.sin((lat * Math.PI) / 180);
    const scale = 2 ** zoom;
    return [(lng / 360 + 0.5) * scale, (0.5 - Math.log((1 + sine) / (1 - sine)) / (4 * Math.PI)) * scale];
  }

  class StandInMap extends EventTarget {
    constructor(container, { center, zoom, mapTypeId }) {
      super();
      Object.assign(this, { container, zoom, type: mapTypeId, center: new LatLng(center.lat, center.lng) });
      const corners = new Map([1, ...Object.values(ControlPosition)].map((place) => [place, this.corner(place)]));
      this.__gm = { layoutManager: { corners } };
      this.draw();
    }

    getZoom() {
      return this.zoom;
    }

    setZoom(zoom) {
      this.zoom = zoom;
      this.draw();
    }

    setCenter(center) {
      this.center = center;
      this.draw();
    }

    corner(place) {
      const corner = document.createElement('div');
      corner.textContent = credits[place] ?? '';
      this.container.append(corner);
      return corner;
    }

    /** Once for all changes that come together. */
    draw() {
      clearTimeout(this.timer);
      this.timer = setTimeout(() => {
        const { clientWidth, clientHeight } = this.container;
        const count = 2 ** this.zoom;
        const [x, y] = project(this.center, this.zoom);
        const [width, height] = [clientWidth / tileSize / 2, clientHeight / tileSize / 2];
        const tiles = [];
        for (let row = Math.max(0, Math.floor(y - height)); row < Math.min(count, y + height); row++) {
          for (let column = Math.floor(x - width); column < x + width; column++) {
            const place = { x: ((column % count) + count) % count, y: row, z: this.zoom };
            const tile = new Image(tileSize, tileSize);
            tile.alt = '';
            tile.src = `${tilesAddress}${this.type}/${place.z}/${place.x}/${place.y}?${new URLSearchParams(place)}`;
            tiles.push(tile);
          }
        }
        this.tiles?.forEach((tile) => tile.remove());
        this.tiles = tiles;
        this.container.append(...tiles);
        this.dispatchEvent(new Event('idle'));
      });
    }
  }

  const ControlPosition = { BOTTOM_LEFT: 10, BOTTOM_RIGHT: 12 };
  const credits = { [ControlPosition.BOTTOM_LEFT]: 'Stand-in', [ControlPosition.BOTTOM_RIGHT]: 'Made-up map data' };
  const event = {
    addListenerOnce: (map, name, listener) => map.addEventListener(name, listener, { once: true }),
    clearListeners: () => undefined,
  };
  // The real one also comes some time after its own load event.
  setTimeout(() => (window.google = { maps: { Map: StandInMap, LatLng, ControlPosition, event } }), 300);
}
