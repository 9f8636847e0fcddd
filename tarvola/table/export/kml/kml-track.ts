/*
 * Writes a time-ordered list of positions as the text of one KML document. Positions without
 * coordinates are dropped first, and the rest are numbered from 1; the placemarks and the segments
 * between neighbours both use these numbers. The generator yields the styles and end marks, then
 * the fixes, then the segments and the closing tags. A piece by itself is not well-formed, so the
 * caller has to join them all in the order they come. Positions are not sorted here: the first and
 * last marks rely on the order given.
 */
import { environment } from '#web/core/environment/environment';
import { toDateTime } from '#web/shared/dates/date-time';
import { escapeHtml } from '#web/shared/format/escape-html';
import {
  kmlCharacterData,
  kmlColor,
  kmlCoordinates,
  kmlElement,
  kmlFields,
  kmlIconStyle,
  type KmlLocation,
  kmlMarkerStyle,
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

type Fix = TrackPosition & KmlLocation;

/**
 * Already in KML's order of alpha, blue, green, red, so these must not pass through kmlColor:
 * FF0000FF is opaque red, and 3f00ff00 a green that is about a quarter opaque.
 */
const colors = { first: 'FF00FF00', last: 'FF0000FF', fix: 'FFFF0000', track: 'FF00FFFF', fill: '3f00ff00' };

const fixesPerPiece = 500;

/**
 * One collar's positions as a KML document that a globe viewer can play back, in pieces; none when no position has
 * coordinates. The colours are "rrggbb".
 */
export function* kmlTrackPieces(
  positions: readonly TrackPosition[],
  collarId: number | string,
  firstColor?: string | null,
  lastColor?: string | null,
): Generator<string> {
  const fixes = positions.filter(hasCoordinates);
  const last = fixes.at(-1);
  // Ending before the first yield leaves the joined text empty, which lets a caller tell that
  // there is nothing to save.
  if (!last) return;

  yield [
    `<kml xmlns="${kmlNamespace}"><Document>`,
    kmlFields({ name: `Collar ${collarId}`, description: `Tessary X - ${environment.makerUrl}` }),
    kmlMarkerStyle('FirstFix', firstColor ? kmlColor(firstColor) : colors.first),
    kmlMarkerStyle('LastFix', lastColor ? kmlColor(lastColor) : colors.last),
    fixDotStyle(),
    trackStyle(),
    kmlPlacemark('First Position Mark', '#FirstFix', fixes[0]),
    kmlPlacemark('Last Position Mark', '#LastFix', last),
    '<Folder>',
    kmlFields({ name: 'Fixes', visibility: '1' }),
  ].join('');
  yield* inPieces(fixes, (fix, index) => fixPlacemark(fix, index + 1, collarId));
  yield `</Folder><Folder id="Tracks">${kmlFields({ name: 'Tracks', visibility: '1' })}`;
  // The first fix has no predecessor and gives no text. Index 1 joins the first two fixes and is
  // named "Fix 1 to Fix 2", so n fixes give n - 1 segments.
  yield* inPieces(fixes, (fix, index) => (index > 0 ? trackSegment(fixes[index - 1], fix, index) : ''));

  const view = {
    longitude: `${last.longitude}`,
    latitude: `${last.latitude}`,
    range: '10000.0',
    tilt: '0',
    heading: '0',
  };
  yield `</Folder>${kmlElement('LookAt', kmlFields(view))}</Document></kml>`;
}

/**
 * Joins the markup of up to 500 fixes into each yielded text, so 1200 fixes give three pieces of
 * 500, 500 and 200. The writer gets the index within the whole list, which keeps the numbering
 * going across pieces.
 */
function* inPieces(fixes: readonly Fix[], write: (fix: Fix, index: number) => string): Generator<string> {
  for (let start = 0; start < fixes.length; start += fixesPerPiece) {
    const piece = fixes.slice(start, start + fixesPerPiece);
    yield piece.map((fix, index) => write(fix, start + index)).join('');
  }
}

function hasCoordinates(position: TrackPosition): position is Fix {
  // Number.isFinite converts nothing, so null, undefined and NaN all fail, while 0 passes as a
  // real coordinate.
  return Number.isFinite(position.latitude) && Number.isFinite(position.longitude);
}

function fixDotStyle(): string {
  const heading = kmlCharacterData('<u><b><font size="+1">Record Info</font></b></u><br/>');
  const balloonColors = kmlFields({ textColor: 'FF000000', bgColor: 'FFFFF0FF' });
  // The viewer replaces $[description] with the description of the placemark that was clicked, so
  // one shared style serves all fixes.
  const text = kmlElement('text', `${heading}$[description]`);
  return kmlIconStyle('FixDot', 'placemark_circle', colors.fix, '0.7', balloonColors + text);
}

function trackStyle(): string {
  const line = kmlElement('LineStyle', kmlFields({ color: colors.track }));
  const polygon = kmlElement('PolyStyle', kmlFields({ color: colors.fill }));
  return kmlElement('Style', line + polygon, { id: 'TrackStyle' });
}

function fixPlacemark(fix: Fix, number: number, collarId: number | string): string {
  const time = isoTime(fix);
  const table = balloonTable(`Collar ${collarId} - Fix #${number}`, fix, time);
  // The table is HTML inside a CDATA section, which is why its cell texts are escaped before they
  // get here.
  const description = kmlElement('description', kmlCharacterData(table));
  return kmlPlacemark(`Fix #${number}`, '#FixDot', fix, timeStamp(time) + description);
}

function trackSegment(from: Fix, to: Fix, fromNumber: number): string {
  // The later fix comes first in the line, and the segment also carries that fix's time, so
  // playback reveals it on arrival.
  const line = { coordinates: kmlCoordinates(to, from), altitudeMode: 'clampToGround', extrude: '0' };
  const lineStyle = kmlElement('LineStyle', kmlFields({ color: colors.track, width: '3' }));
  return kmlElement(
    'Placemark',
    [
      kmlFields({ name: `Fix ${fromNumber} to Fix ${fromNumber + 1}`, styleUrl: '#TrackStyle' }),
      timeStamp(isoTime(to)),
      kmlElement('LineString', kmlFields(line)),
      kmlElement('Style', lineStyle),
    ].join(''),
  );
}

function isoTime(fix: Fix): string {
  // A time that cannot be read makes toISO give null; the empty text then stands for "no time" in
  // the functions that take it.
  return toDateTime(fix.acquisitionTime ?? '', 'utc').toISO() ?? '';
}

function timeStamp(when: string): string {
  // An empty time returns itself, so the placemark goes without a TimeStamp element.
  return when && kmlElement('TimeStamp', kmlFields({ when }));
}

function balloonTable(heading: string, fix: Fix, time: string): string {
  // Cuts the parts out of the ISO text: 2021-05-06T03:08:09.000Z gives 06-05-2021 and 03:08:09,
  // both in UTC. An empty time leaves both cells empty.
  const rows = Object.entries({
    Date: time.slice(0, 10).split('-').reverse().join('-'),
    Time: time.slice(11, 19),
    Altitude: fix.altitude,
    Status: fix.fixType,
    DOP: fix.dop,
    'Sats used': fix.satCount,
    Temperature: fix.temperature,
  }).map(([label, value], index) => {
    const [labelWidth, valueWidth] = index === 0 ? [' width="85"', ' width="115"'] : ['', ''];
    // Only null and undefined become an empty cell; a measured 0 is still shown.
    return `<tr><td${labelWidth}>${label}:</td><td${valueWidth}>${escapeHtml(String(value ?? ''))}</td></tr>`;
  });
  const headingRow = `<tr><td colspan="2" align="center"><b><i>${escapeHtml(heading)}</i></b></td></tr>`;
  return `<table width="200">${headingRow}${rows.join('')}</table>`;
}
