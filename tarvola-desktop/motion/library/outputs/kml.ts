/*
 * Writes the result as one KML document whose layers differ in colour and shape. Each layer
 * receives lists of points, and how the points are grouped decides how many placemarks come out. A
 * layer that yields nothing is an empty string and so adds nothing to the document.
 */
import type { CoordinateDto } from '#common/records/geometry';
import { DeadReckoningConfig } from '../config/dead-reckoning.config';
import { PositionHelpService } from '../positions/position-help.service';
import { uncorrectedLines, type OutputContent } from './output-windows';
import { element, XML_DECLARATION } from './xml';

/**
 * Tag names for the two shapes: lines are sized by `width` and icons by `scale`, though both take
 * the same configured number.
 */
const line = { style: 'LineStyle', size: 'width', geometry: 'LineString' };
const point = { style: 'IconStyle', size: 'scale', geometry: 'Point' };

/** One placemark for each list of points; none for a layer without a colour. */
function layer(name: string, color: string, shape: typeof line, placemarks: (CoordinateDto[] | undefined)[]): string {
  if (!color) return '';
  const style = element(
    shape.style,
    element('color', color),
    element(shape.size, DeadReckoningConfig.output.kml.width),
  );
  const head = element('name', name) + element('description', name) + element('Style', style);
  // Missing evaluation data arrive as undefined and are skipped. Joining turns each pair into text
  // with a comma, so [[8, 47], [9, 48]] becomes "8,47 9,48".
  return placemarks
    .filter((points) => points !== undefined)
    .map((points) => element('coordinates', PositionHelpService.toLonLat(points).join(' ')))
    .map((coordinates) => element('Placemark', head, element(shape.geometry, coordinates)))
    .join('');
}

export function kmlDocument({ segments, allPositions, evaluatePath }: OutputContent): string {
  const colors = DeadReckoningConfig.output.kml;
  // Each fix gets a list of its own, so 3 fixes give 3 Point placemarks instead of one.
  const fixes = PositionHelpService.fromResult(segments).map((fix) => [fix]);
  const document = element(
    'Document',
    layer('allPositions', colors.evaluateGpsPath, line, [allPositions]),
    layer('evaluatePositions', colors.evaluatePath, line, [evaluatePath]),
    layer('deadReckoningPath', colors.drPath, line, [PositionHelpService.coordinatesFromResult(segments)]),
    layer('usedPositions', colors.gpsPath, point, fixes),
    layer('uncorrectedDeadReckoningPath', colors.uncorrectedDrPath, line, uncorrectedLines(segments)),
  );
  return `${XML_DECLARATION}<kml xmlns="http://www.opengis.net/kml/2.2">${document}</kml>`;
}
