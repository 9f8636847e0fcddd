/**
 * Builds the pieces from which a KML document is put together. The element builders all rest on
 * kmlElement, which creates a node in the KML namespace and fills it with text or child nodes.
 * Plain text becomes DOM text nodes, so markup characters in it are escaped when the document is
 * serialised. The finished elements are returned detached, and the caller must append them to the
 * document.
 */
export const kmlNamespace = 'http://earth.google.com/kml/2.2';

const iconFolder = 'https://maps.google.com/mapfiles/kml/shapes';

export interface KmlLocation {
  latitude: number;
  longitude: number;
  altitude?: number | null;
}

type Content = Node | string;

export function kmlElement(
  kml: Document,
  name: string,
  content: Content | Content[] = [],
  attributes: Record<string, string> = {},
): Element {
  const element = kml.createElementNS(kmlNamespace, name);
  for (const [attribute, value] of Object.entries(attributes)) element.setAttribute(attribute, value);
  // Wrapping and flattening lets a single node or string be passed like a list. A node that
  // already has a parent is moved, not copied.
  element.append(...[content].flat());
  return element;
}

/** One element for each entry, in order. */
export function kmlFields(kml: Document, fields: Record<string, string>): Element[] {
  return Object.entries(fields).map(([name, text]) => kmlElement(kml, name, text));
}

/** Turns "rrggbb" into KML's order: alpha, blue, green, red. */
export function kmlColor(color: string): string {
  // For example '#ff8000' becomes 'FF0080ff'. Text of eight characters does not match and is
  // returned unchanged.
  return color.replace(/^#?(..)(..)(..)$/, 'FF$3$2$1');
}

/** A style that draws one of the public shape icons and hides the label. */
export function kmlIconStyle(kml: Document, id: string, icon: string, color: string, scale: string): Element {
  const iconStyle = kmlElement(kml, 'IconStyle', [
    kmlElement(kml, 'Icon', kmlFields(kml, { href: `${iconFolder}/${icon}.png` })),
    ...kmlFields(kml, { color, scale }),
    kmlElement(kml, 'hotSpot', [], { x: '0.5', xunits: 'fraction', y: '0.5', yunits: 'fraction' }),
  ]);
  // The leading 00 is the alpha value, which makes the label fully transparent.
  const labelStyle = kmlElement(kml, 'LabelStyle', kmlFields(kml, { color: '00000000' }));
  return kmlElement(kml, 'Style', [iconStyle, labelStyle], { id });
}

export function kmlMarkerStyle(kml: Document, id: string, color: string): Element {
  const style = kmlIconStyle(kml, id, 'square', color, '1');
  style.append(kmlElement(kml, 'BalloonStyle', kmlFields(kml, { displayMode: 'hide' })));
  return style;
}

export function kmlCoordinates(...locations: KmlLocation[]): string {
  // A single latitude or longitude of 0 switches the whole list to plain number output. Otherwise
  // 13.4 is written as 13.4000000.
  const isPadded = locations.every(({ latitude, longitude }) => latitude && longitude);
  const degrees = (value: number) => (isPadded ? value.toFixed(7) : String(value));
  // KML wants the longitude first. Latitude 52.5 and longitude 13.4 without an altitude give
  // '13.4000000,52.5000000,0', and a space separates one location from the next.
  return locations
    .map(({ latitude, longitude, altitude }) => `${degrees(longitude)},${degrees(latitude)},${altitude ?? 0}`)
    .join(' ');
}

export function kmlPoint(kml: Document, latitude: number, longitude: number, altitude?: number | null): Element {
  const coordinates = kmlCoordinates({ latitude, longitude, altitude });
  return kmlElement(kml, 'Point', kmlFields(kml, { altitudeMode: 'clampToGround', coordinates }));
}

export function kmlFolder(kml: Document, name: string): Element {
  return kmlElement(kml, 'Folder', kmlFields(kml, { name, visibility: '1' }));
}

/**
 * The styleUrl is a reference such as '#FixDot' and must match the id of a style in the same
 * document.
 */
export function kmlPlacemark(kml: Document, name: string, styleUrl: string, location: KmlLocation): Element {
  return kmlElement(kml, 'Placemark', [
    ...kmlFields(kml, { name, visibility: '1', styleUrl }),
    kmlPoint(kml, location.latitude, location.longitude, location.altitude),
  ]);
}
