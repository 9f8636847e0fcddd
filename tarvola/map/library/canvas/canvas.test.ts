/*
 * Checks the numbers behind the canvas without painting pixels: which positions get icons, rings
 * and dots, what a click hits, and where arrows and icon sizes come out. `item` builds a track
 * from a few fields, and `scene` wraps one in a fixed view where a degree is 100 pixels, so
 * expected places can be read off the longitudes. Built items run from oldest to newest, the
 * reverse of the list passed to `item`.
 */
import { expect, test, vi } from 'vitest';
import type { PositionDto } from '#common/records/events/position';
import { positionsList } from '../../testing/test-map';
import { darkenColor, mortalityIconAddress } from '../icons/icon-images';
import { iconSizesAt } from '../icons/icon-sizes';
import { buildRenderedMapItem, type RenderedMapItem } from '../items/rendered-map-item';
import { canvasToggles, defaultMapPreferences, endpointColors } from '../map-preferences';
import { arrowDirection, arrowSpacing, arrowsOf } from './arrows';
import { findPoint, findTrack } from './hit-test';
import { paintTracks } from './paint-tracks';
import type { Scene } from './scene';

/** One degree of longitude is 100 pixels; the equator is the row 0. */
const view = { zoom: 20, scale: 36_000, left: 18_000, top: 18_000, width: 800, height: 600 };
const dead = { mortalityStatus: 'MORTALITY_NO_RADIUS' } as const;
const alive = { mortalityStatus: 'NOTHING_DETECTED' } as const;

/** Newest first, each a degree west of the one before. */
function item(fields: Partial<PositionDto>[]) {
  // Three entries get the longitudes 3, 2 and 1, so the newest stands at 300 pixels and the oldest
  // at 100.
  const positions = fields.map((more, index) => ({ latitude: 0, longitude: fields.length - index, ...more }));
  return buildRenderedMapItem(positionsList(1, positions), '<svg xmlns="http://www.w3.org/2000/svg"><path/></svg>');
}

/**
 * The newest position, at 300, is dead and also carries the species icon; 200 has a plain dot and
 * 100 the ring of the oldest.
 */
function scene(preferences = {}): Scene {
  const toggles = canvasToggles({ ...defaultMapPreferences, ...preferences });
  return {
    items: [item([dead, alive, alive])],
    view,
    toggles,
    sizes: iconSizesAt(20),
    endpointColors: endpointColors({}),
  };
}

// The icon belongs to the oldest position of a dead run, so two dead ones after an alive one mark
// longitude 2. A position without status in between prevents the icon, and a second death gets its
// own.
test.each([
  { statuses: [dead, dead, alive], longitudes: [2] },
  { statuses: [dead, dead], longitudes: [1] },
  { statuses: [dead, {}, alive], longitudes: [] },
  { statuses: [dead, alive, dead], longitudes: [1, 3] },
  { statuses: [dead, { ...alive, latitude: undefined }], longitudes: [2] },
])('mortality icons stand where death sets in: $longitudes', ({ statuses, longitudes }) => {
  const { mortality, positions } = item(statuses);
  expect(mortality.indexes.map((index) => positions[index].longitude)).toEqual(longitudes);
});

test('an end without coordinates has no ring, a single position has the newest, and a hidden track has none', () => {
  // The newest position has no place on the map, so two points remain: index 0 with the ring of
  // the oldest, and index 1 as a plain dot.
  expect(item([{ latitude: undefined }, {}, {}])).toMatchObject({
    endpoints: [{ index: 0, isNewest: false }],
    dots: { start: 1, end: 2 },
    species: undefined,
  });
  expect(item([{}]).endpoints).toEqual([{ index: 0, isNewest: true }]);
  // Without a track there are no ends to mark, so both positions become dots.
  const dotsOnly = buildRenderedMapItem({ ...item([{}, {}]).source, hideTrack: true }, '<svg/>');
  expect(dotsOnly).toMatchObject({ hasTrack: false, endpoints: [], dots: { start: 0, end: 2 }, species: undefined });
});

// The pairs sit on either side of a limit: dots are hit below 10 pixels, and 21 lies beyond the
// search reach of 20. Hiding the markers takes away mortality icons, dots and rings as targets,
// which uncovers the species icon at 300.
test.each([
  { x: 200, y: 9.9, hit: 'standard' },
  { x: 200, y: 10, hit: undefined },
  { x: 100, y: 0, hit: 'endpoint' },
  { x: 300, y: 19, hit: 'mortality' },
  { x: 300, y: 21, hit: undefined },
  { x: 300, y: 0, hit: 'speciesIcon', preferences: { showMarkers: false } },
  { x: 100, y: 0, hit: undefined, preferences: { showMarkers: false } },
])('a click at $x, $y hits $hit', ({ x, y, hit, preferences }) => {
  expect(findPoint(scene(preferences), { x, y })?.type).toBe(hit);
});

test('a shown track is hit within 8 pixels', () => {
  // 150 is midway between two points, so it is the line and not a dot that is hit.
  expect(findTrack(scene(), { x: 150, y: 8 })).toBeDefined();
  expect(findTrack(scene(), { x: 150, y: 8.1 })).toBeUndefined();
  expect(findTrack(scene({ showTracks: false }), { x: 150, y: 0 })).toBeUndefined();
});

test('arrows keep their spacing across corners, and a short track gets one at its middle', () => {
  // Only the zoom changes, not the scale, so the points stay 100 pixels apart in every case.
  const places = (zoom: number, spacing: number) =>
    arrowsOf(item([{}, {}, {}, {}]), { ...view, zoom }, spacing).map(({ x }) => Math.round(x));
  // The track runs from 100 to 400, and arrows 130 and 260 pixels along it stand at 230 and 360.
  expect(places(10, 130)).toEqual([230, 360]);
  // The spacing is 3000 but the track only 300 long, so its arrow stands 150 along. From zoom 20
  // on, as in the next line, even that one is left out.
  expect(places(17, arrowSpacing(17, 1200))).toEqual([250]);
  expect(places(20, 3000)).toEqual([]);
  // The two slopes lie on either side of half a step, about 0.199, so one rounds to east and the
  // other to the step before it.
  expect([arrowDirection(0, 1), arrowDirection(1, -0.176), arrowDirection(1, -0.213)]).toEqual([4, 0, 15]);
});

test('the copy of a track beyond the date line does not thin out its arrows', () => {
  const track = item(Array.from({ length: 600 }, () => ({})));
  const strokes = (...items: RenderedMapItem[]) => {
    const moveTo = vi.fn();
    const context = { moveTo, lineTo: vi.fn(), beginPath: vi.fn(), stroke: vi.fn() };
    const shown = scene({ showTracks: true, tracksArrows: true });
    paintTracks(context as Partial<CanvasRenderingContext2D> as CanvasRenderingContext2D, { ...shown, items });
    return moveTo.mock.calls;
  };
  // Adding 1 to `x` moves the copy by one whole world. If its points were counted too, 1200
  // instead of 600 would raise the spacing from 600 to 3000 pixels.
  expect(strokes(track, { ...track, x: track.x.map((x) => x + 1) })).toEqual(strokes(track));
});

test('icons take their sizes from the zoom and their colours from the item', () => {
  expect(iconSizesAt(3)).toMatchObject({
    speciesIcon: [25, 30],
    mortality: [20, 25],
    lightCondition_TWILIGHT: [5.2, 5.2],
  });
  expect(iconSizesAt(17)).toMatchObject({ speciesIcon: [65, 70], mortality: [45, 50], lightCondition_DARK: [14, 14] });
  // 255 × 0.7 is 178.5, which comes out as 178, or b2.
  expect([darkenColor('ff0000', 0.3), darkenColor('', 0.3)]).toEqual(['#b20000', '#000000']);
  expect(mortalityIconAddress('#808080')).toContain('white');
  expect(mortalityIconAddress('#818181')).toContain('black');
});
