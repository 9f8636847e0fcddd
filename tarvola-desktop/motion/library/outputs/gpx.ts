/*
 * Writes dated coordinates as a GPX document with one track.
 */
import type { DatedCoordinate } from '../paths/dr-data';
import { element, XML_DECLARATION } from './xml';

const NAMESPACE = 'http://www.topografix.com/GPX/1/1';

const trackPoint = ({ latitude, longitude, date }: DatedCoordinate) =>
  `<trkpt lat="${latitude}" lon="${longitude}">${element('time', date)}</trkpt>`;

export function gpxTrack(points: DatedCoordinate[]): string {
  // All points share one segment, so the track is not interrupted at gaps in time.
  const segment = element('trkseg', points.map(trackPoint).join('\n'));
  // The line break that joins the pieces also separates the attributes of the opening tag, which
  // have no spaces of their own at the ends.
  return [
    XML_DECLARATION,
    '<gpx creator="Quillmark" xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance"',
    `xsi:schemaLocation="${NAMESPACE} ${NAMESPACE}/gpx.xsd"`,
    `version="1.1" xmlns="${NAMESPACE}">`,
    `${element('trk', element('name', 'deadReckoning'), element('type', 'running'), segment)}</gpx>`,
  ].join('\n    ');
}
