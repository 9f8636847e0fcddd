import type * as L from 'leaflet';

/** Runs `action` once the map has a size: a hidden tab or a dialog that is still opening has none. */
export function whenSized(map: L.Map, action: () => void): void {
  const container = map.getContainer();
  const hasSize = () => container.clientWidth > 0 && container.clientHeight > 0;
  if (hasSize()) {
    action();
    return;
  }
  const observer = new ResizeObserver(() => {
    if (!hasSize()) return;
    observer.disconnect();
    action();
  });
  observer.observe(container);
  map.once('unload', () => observer.disconnect());
}

/** A timer that ends with the map. */
export function afterDelay(map: L.Map, milliseconds: number, action: () => void): void {
  const cancel = () => clearTimeout(timer);
  const timer = setTimeout(() => {
    map.off('unload', cancel);
    action();
  }, milliseconds);
  map.on('unload', cancel);
}
