/*
 * Turns a collar's position records into the text of a KML document. Positions without coordinates
 * are dropped first; the rest are walked once, filling one folder with numbered fixes and another
 * with the lines between neighbours. Shared styles, markers for the first and last fix and a
 * starting view are added beside the folders, and the placemarks refer to the styles by id.
 * Nothing is sorted here, so callers must pass the positions in the order of the track.
 */
import { environment } from '#web/shell/environment/environment';
import { toDateTime } from '../dates/date-time';
import { escapeHtml } from '../format/escape-html';
import {
  kmlMarkerStyle,
  kmlColor,
  kmlCoordinates,
  kmlElement,
  kmlFields,
  kmlFolder,
  kmlIconStyle,
  type KmlLocation,
  kmlNamespace,
  kmlPlacemark,
} from './kml-elements';

export interface TrackPosition {
  latitude?: number | null;
  longitude?: number | null;
  altitude?: number | null;
  acquisitionTime?: string | null;
  fixType?: string | null;
  dop?: number | null;
  satCount?: number | null;
  temperature?: number | null;
}

/**
 * A position whose latitude and longitude are known to be numbers, as established by
 * hasCoordinates.
 */
type Fix = TrackPosition & KmlLocation;

/**
 * These are already in KML's order of alpha, blue, green and red, so they must not go through
 * kmlColor: 'FF0000FF' is opaque red. The fill's alpha of 3f makes it about a quarter opaque.
 */
const colors = { first: 'FF00FF00', last: 'FF0000FF', fix: 'FFFF0000', track: 'FF00FFFF', fill: '3f00ff00' };

/**
 * One collar's positions as a KML document that a globe viewer can play back; the empty text when none of them has
 * coordinates. The colours are "rrggbb".
 */
export function buildKmlTrack(
  positions: readonly TrackPosition[],
  collarId: number | string,
  firstColor?: string | null,
  lastColor?: string | null,
): string {
  const fixes = positions.filter(hasCoordinates);
  const last = fixes.at(-1);
  // Past this point there is at least one fix, so fixes[0] exists too. With exactly one, it is
  // both the first and the last.
  if (!last) return '';

  const kml = document.implementation.createDocument(kmlNamespace, 'kml');
  const fixFolder = kmlFolder(kml, 'Fixes');
  const trackFolder = kmlFolder(kml, 'Tracks');
  trackFolder.setAttribute('id', 'Tracks');
  fixes.forEach((fix, index) => {
    fixFolder.append(fixPlacemark(kml, fix, index + 1, collarId));
    // The first fix has no predecessor, so n fixes give n - 1 segments. At index 1 the segment
    // joins Fix 1 to Fix 2.
    if (index > 0) trackFolder.append(trackSegment(kml, fixes[index - 1], fix, index));
  });

  // The viewer opens above the last fix, looking straight down from 10,000 metres with north at
  // the top.
  const view = {
    longitude: `${last.longitude}`,
    latitude: `${last.latitude}`,
    range: '10000.0',
    tilt: '0',
    heading: '0',
  };
  kml.documentElement.append(
    kmlElement(kml, 'Document', [
      ...kmlFields(kml, { name: `Collar ${collarId}`, description: `Tessary X - ${environment.makerUrl}` }),
      kmlMarkerStyle(kml, 'FirstFix', firstColor ? kmlColor(firstColor) : colors.first),
      kmlMarkerStyle(kml, 'LastFix', lastColor ? kmlColor(lastColor) : colors.last),
      fixDotStyle(kml),
      trackStyle(kml),
      kmlPlacemark(kml, 'First Position Mark', '#FirstFix', fixes[0]),
      kmlPlacemark(kml, 'Last Position Mark', '#LastFix', last),
      fixFolder,
      trackFolder,
      kmlElement(kml, 'LookAt', kmlFields(kml, view)),
    ]),
  );
  return new XMLSerializer().serializeToString(kml);
}

function hasCoordinates(position: TrackPosition): position is Fix {
  // Number.isFinite does not convert its argument, so null, undefined and NaN are rejected while a
  // coordinate of 0 is kept.
  return Number.isFinite(position.latitude) && Number.isFinite(position.longitude);
}

function fixDotStyle(kml: Document): Element {
  // CDATA keeps the HTML tags intact when the document is serialised. The viewer replaces the
  // $[description] placeholder below with the description of the placemark that was clicked.
  const heading = kml.createCDATASection('<u><b><font size="+1">Record Info</font></b></u><br/>');
  const style = kmlIconStyle(kml, 'FixDot', 'placemark_circle', colors.fix, '0.7');
  style.append(
    kmlElement(kml, 'BalloonStyle', [
      ...kmlFields(kml, { textColor: 'FF000000', bgColor: 'FFFFF0FF' }),
      kmlElement(kml, 'text', [heading, '$[description]']),
    ]),
  );
  return style;
}

function trackStyle(kml: Document): Element {
  const line = kmlElement(kml, 'LineStyle', kmlFields(kml, { color: colors.track }));
  const polygon = kmlElement(kml, 'PolyStyle', kmlFields(kml, { color: colors.fill }));
  return kmlElement(kml, 'Style', [line, polygon], { id: 'TrackStyle' });
}

function fixPlacemark(kml: Document, fix: Fix, number: number, collarId: number | string): Element {
  const table = balloonTable(`Collar ${collarId} - Fix #${number}`, fix);
  const placemark = kmlPlacemark(kml, `Fix #${number}`, '#FixDot', fix);
  // timeStamp returns a list of none or one, so a fix without a usable time simply gets no
  // TimeStamp element.
  placemark.append(...timeStamp(kml, fix), kmlElement(kml, 'description', kml.createCDATASection(table)));
  return placemark;
}

/**
 * The segment carries the time of its later fix, so during playback it appears together with the
 * fix that it leads to.
 */
function trackSegment(kml: Document, from: Fix, to: Fix, fromNumber: number): Element {
  const line = { coordinates: kmlCoordinates(to, from), altitudeMode: 'clampToGround', extrude: '0' };
  return kmlElement(kml, 'Placemark', [
    ...kmlFields(kml, { name: `Fix ${fromNumber} to Fix ${fromNumber + 1}`, styleUrl: '#TrackStyle' }),
    ...timeStamp(kml, to),
    kmlElement(kml, 'LineString', kmlFields(kml, line)),
    kmlElement(kml, 'Style', kmlElement(kml, 'LineStyle', kmlFields(kml, { color: colors.track, width: '3' }))),
  ]);
}

function isoTime(fix: Fix): string {
  // A time that cannot be written as ISO text ends up as the empty string, which timeStamp and
  // balloonTable treat as no time.
  return toDateTime(fix.acquisitionTime ?? '', 'utc').toISO() ?? '';
}

function timeStamp(kml: Document, fix: Fix): Element[] {
  const when = isoTime(fix);
  return when ? [kmlElement(kml, 'TimeStamp', kmlFields(kml, { when }))] : [];
}

function balloonTable(heading: string, fix: Fix): string {
  const time = isoTime(fix);
  // The text '2021-05-06T07:08:09.000Z' gives the date 06-05-2021 and the time 07:08:09. Without a
  // time both cells stay empty.
  const rows = Object.entries({
    Date: time.slice(0, 10).split('-').reverse().join('-'),
    Time: time.slice(11, 19),
    Altitude: fix.altitude,
    Status: fix.fixType,
    DOP: fix.dop,
    'Sats used': fix.satCount,
    Temperature: fix.temperature,
  }).map(([label, value], index) => {
    // Only the first row sets the column widths, since the other rows of an HTML table follow it.
    const [labelWidth, valueWidth] = index === 0 ? [' width="85"', ' width="115"'] : ['', ''];
    // The table goes out as CDATA, which the serialiser does not escape, so the values must be
    // escaped here. Only null and undefined become blank; a temperature of 0 is shown.
    return `<tr><td${labelWidth}>${label}:</td><td${valueWidth}>${escapeHtml(String(value ?? ''))}</td></tr>`;
  });
  const headingRow = `<tr><td colspan="2" align="center"><b><i>${escapeHtml(heading)}</i></b></td></tr>`;
  return `<table width="200">${headingRow}${rows.join('')}</table>`;
}
