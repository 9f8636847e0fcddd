export const kmlNamespace = 'http://earth.google.com/kml/2.2';

const iconFolder = 'https://maps.google.com/mapfiles/kml/shapes';

export interface KmlLocation {
  latitude: number;
  longitude: number;
  altitude?: number | null;
}

const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' };

/** An element around markup. A long document is put together as text, because its nodes would fill the page's memory. */
export function kmlElement(name: string, markup = '', attributes: Record<string, string> = {}): string {
  const start = [name, ...Object.entries(attributes).map(([attribute, value]) => `${attribute}="${value}"`)].join(' ');
  return markup ? `<${start}>${markup}</${name}>` : `<${start}/>`;
}

/** One element for each entry, in order, around its text. */
export function kmlFields(fields: Record<string, string>): string {
  return Object.entries(fields)
    .map(([name, text]) => `<${name}>${text.replace(/[&<>]/g, (character) => entities[character])}</${name}>`)
    .join('');
}

/** The text may hold anything but the section's own end. */
export function kmlCharacterData(text: string): string {
  return `<![CDATA[${text}]]>`;
}

/** Turns "rrggbb" into KML's order: alpha, blue, green, red. */
export function kmlColor(color: string): string {
  return color.replace(/^#?(..)(..)(..)$/, 'FF$3$2$1');
}

/** A style that draws one of the public shape icons and hides the label. */
export function kmlIconStyle(id: string, icon: string, color: string, scale: string, balloon: string): string {
  const shape = kmlElement('Icon', kmlFields({ href: `${iconFolder}/${icon}.png` }));
  const hotSpot = kmlElement('hotSpot', '', { x: '0.5', xunits: 'fraction', y: '0.5', yunits: 'fraction' });
  const iconStyle = kmlElement('IconStyle', shape + kmlFields({ color, scale }) + hotSpot);
  const labelStyle = kmlElement('LabelStyle', kmlFields({ color: '00000000' }));
  return kmlElement('Style', iconStyle + labelStyle + kmlElement('BalloonStyle', balloon), { id });
}

export function kmlMarkerStyle(id: string, color: string): string {
  return kmlIconStyle(id, 'square', color, '1', kmlFields({ displayMode: 'hide' }));
}

export function kmlCoordinates(...locations: KmlLocation[]): string {
  const isPadded = locations.every(({ latitude, longitude }) => latitude && longitude);
  const degrees = (value: number) => (isPadded ? value.toFixed(7) : String(value));
  return locations
    .map(({ latitude, longitude, altitude }) => `${degrees(longitude)},${degrees(latitude)},${altitude ?? 0}`)
    .join(' ');
}

/** A point with whatever else belongs into its placemark. */
export function kmlPlacemark(name: string, styleUrl: string, location: KmlLocation, rest = ''): string {
  const point = kmlFields({ altitudeMode: 'clampToGround', coordinates: kmlCoordinates(location) });
  return kmlElement('Placemark', kmlFields({ name, visibility: '1', styleUrl }) + kmlElement('Point', point) + rest);
}
