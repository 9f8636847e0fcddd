/*
 * Turns corrected segments into the forms in which callers receive them. `do` reads the current
 * settings and calls one method for each form that they ask for. The binary form packs the points
 * of each segment into bytes, while GeoJSON and KML both go through `split`, which cuts the
 * segments into time windows and builds one document for each. The settings are shared static
 * state that is read during the call, so the wanted configuration has to be in place before any of
 * this runs.
 */
import type { DrPathDto } from '#common/records/motion/dead-reckoning';
import type { StoredCalibration } from '../calibration/calibration-result';
import { DeadReckoningConfig } from '../config/dead-reckoning.config';
import type { DatedCoordinate, SegmentResult } from '../paths/dr-data';
import { PositionHelpService } from '../positions/position-help.service';
import { geoJsonLayers, type GeoJsonLayers } from './geo-json';
import { gpxTrack } from './gpx';
import { kmlDocument } from './kml';
import { split, type OutputWindow } from './output-windows';
import { fieldsWithStats, packPoints, plainFields } from './point-records';

/** Each form is there when the `output` settings ask for it; by default only `bin`. */
export interface DrOutput {
  collarId: number;
  result?: SegmentResult[];
  bin?: DrPathDto[];
  gpx?: string;
  /**
   * Also left undefined when it was asked for but there are no segments, and the same holds for
   * `kml`.
   */
  geoJson?: OutputWindow<GeoJsonLayers>[];
  kml?: OutputWindow<string>[];
}

/** The forms in which finished paths leave the library. */
export class OutputService {
  static do(segments: SegmentResult[], { id, collarId }: Pick<StoredCalibration, 'id' | 'collarId'>): DrOutput {
    const { output: wanted, stats } = DeadReckoningConfig;
    const output: DrOutput = { collarId };
    // The caller gets the very array that was passed in, not a copy.
    if (wanted.result) output.result = segments;
    // A point takes 88 bytes with statistics and 24 without, so a reader has to know which of the
    // two was written.
    if (wanted.bin)
      output.bin = stats.enabled ? OutputService.binWithStats(segments, id) : OutputService.bin(segments, id);
    if (wanted.gpx) output.gpx = OutputService.gpx(segments);
    if (wanted.geoJson.enabled) output.geoJson = OutputService.geoJson(segments);
    if (wanted.kml.enabled) output.kml = OutputService.kml(segments);
    return output;
  }

  static bin(segments: SegmentResult[], calibrationId: number, fields = plainFields): DrPathDto[] {
    return segments.map(({ startPosition, endPosition, coordinates }) => ({
      calibrationId,
      startPosition,
      endPosition,
      coordinates: packPoints(coordinates, fields),
    }));
  }

  static binWithStats(segments: SegmentResult[], calibrationId: number): DrPathDto[] {
    return OutputService.bin(segments, calibrationId, fieldsWithStats);
  }

  static gpx(segments: SegmentResult[]): string {
    // Without segments the track is built from an empty list, and the position service is not
    // asked.
    return gpxTrack(segments.length > 0 ? PositionHelpService.coordinatesFromResult(segments) : []);
  }

  /**
   * `do` leaves the two optional lists out; `split` then hands them on as undefined.
   */
  static geoJson(
    segments: SegmentResult[],
    allPositions?: DatedCoordinate[],
    evaluatePath?: DatedCoordinate[],
  ): DrOutput['geoJson'] {
    return split(
      { segments, allPositions, evaluatePath },
      DeadReckoningConfig.output.geoJson.timeWindow,
      geoJsonLayers,
    );
  }

  static kml(
    segments: SegmentResult[],
    allPositions?: DatedCoordinate[],
    evaluatePath?: DatedCoordinate[],
  ): DrOutput['kml'] {
    return split({ segments, allPositions, evaluatePath }, DeadReckoningConfig.output.kml.timeWindow, kmlDocument);
  }
}
