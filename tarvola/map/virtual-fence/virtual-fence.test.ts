/*
 * Drives one VirtualFenceService on a Leaflet map, directly and through the list and view
 * components, and checks which fences it accepts, keeps, shows and reports. A typical case loads
 * rules with show, then draws, edits or uploads an outline, and reads the outcome from the stored
 * rules, the short summary and the collected notices. The service, the map and the notices are
 * shared module variables. The first and last are renewed before each test, but the map is
 * replaced only by show, so drawing and moving corners need a show before them.
 */
import { Injector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import * as fc from 'fast-check';
import * as L from 'leaflet';
import { beforeEach, expect, test, vi } from 'vitest';
import type { CoordinateDto } from '#common/records/geometry';
import { damagedText } from '#common/testing/damage';
import { expectResultOrClearError, generated } from '#common/testing/generated-cases';
import { FenceListComponent } from '#web/map-pages/shared-map-page/fence-list/fence-list.component';
import { VirtualFenceViewComponent } from '#web/map-pages/virtual-fence-view/virtual-fence-view.component';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { click, eventually, render, screenProviders, setInputs, settle, texts } from '#web/shared/testing/screen';
import { MapService } from '../library/map.service';
import { DrawingManagerService } from '../shared/drawing-manager.service';
import { pointsOf } from '../shared/drawing-tool';
import { provideOwnMap } from '../shared/provide-own-map';
import { attachMap, supportMaps } from '../testing/test-map';
import { getInsideOutsidePoint, isWithin } from './fence-geometry';
import { outsidePoint } from './fence-polygon';
import { dataAsPolygonStructure, prepareVirtualFenceRules } from './fence-rules';
import { VirtualFenceService } from './virtual-fence.service';

type Ring = L.LatLngLiteral[];

/**
 * Corners are given as longitude, then latitude, the order KML uses: ring([179.5, 70]) gives lat
 * 70, lng 179.5. The first corner is not repeated at the end.
 */
const ring = (...corners: number[][]): Ring => corners.map(([lng, lat]) => ({ lat, lng }));
const square = (from: number, to: number) => ring([from, from], [to, from], [to, to], [from, to]);
/**
 * The point that marks the side of a fence comes from getInsideOutsidePoint here too, so comparing
 * whole rules also checks that point and not just the outline.
 */
const rule = (outline: Ring, isInside = true) =>
  prepareVirtualFenceRules([getInsideOutsidePoint(isInside, outline)])[0];
/**
 * The order counts: the small inside fence becomes Fence 1 and the outside fence around it Fence
 * 2.
 */
const innerAndOuter = [rule(square(4, 6)), rule(square(0, 10), false)];

let service: VirtualFenceService;
let map: L.Map;
let notices: string[];

/**
 * Rules are loaded before the map is handed over, and the map is kept for draw and moveCorners,
 * which act on whichever map was shown last.
 */
function show(rules = innerAndOuter): void {
  service.initialize(rules);
  map = attachMap();
  service.setMap(map);
}

/**
 * Drawing mode has to be open before the event comes. Firing pm:create hands over a finished
 * outline in one step, as if the last corner had just been set.
 */
function draw(outline: Ring): void {
  service.createNewPolygon();
  map.fire('pm:create', { layer: L.polygon(outline) });
}

/**
 * Only a polygon whose Geoman editing is enabled gets the new corners, so the other fences on the
 * map stay put, and nothing happens when no edit is open.
 */
function moveCorners(outline: Ring): void {
  map.eachLayer((layer) => layer instanceof L.Polygon && layer.pm?.enabled() && layer.setLatLngs(outline));
}

/**
 * The files of an input and the target of an event can't simply be assigned, so both are defined
 * on the instance over the inherited getter. The promise is returned rather than awaited, which
 * lets a test step in while the file is still being read.
 */
function upload(name: string, text: string): Promise<void> {
  const target = Object.defineProperty(document.createElement('input'), 'files', { value: [new File([text], name)] });
  return service.onVirtualFenceFileSelected(Object.defineProperty(new Event('change'), 'target', { value: target }));
}

const kmlPolygon = (corners: string) =>
  `<Polygon><outerBoundaryIs><LinearRing><coordinates>${corners}</coordinates></LinearRing></outerBoundaryIs></Polygon>`;

const summary = () => service.allPolygons().map(({ name, isPointInside }) => `${name} ${isPointInside ? 'in' : 'out'}`);

// Errors and infos land in the same list, so a test sees the text and order of notices but not
// their kind. The note function looks up the variable when called, so it writes to the current
// list.
beforeEach(async () => {
  await supportMaps();
  notices = [];
  const note = (message: string) => notices.push(message);
  const snackbar = { error: note, info: note };
  TestBed.configureTestingModule({ providers: [screenProviders, { provide: SnackbarService, useValue: snackbar }] });
  service = TestBed.inject(VirtualFenceService);
});

const one = [rule(square(4, 6))];
const invalid = ['invalid fence.'];

// A row without "added" expects no new fence. The outside fence turns the rule for its neighbours
// round: an outline may lie apart from an inside fence, but has to lie in or across the outside
// one, so square 20 to 21 is refused where 1 to 2 and 9 to 12 are accepted.
test.each([
  { where: 'apart from a fence', rules: one, outline: square(7, 8), added: 'Fence 2 in', said: [] },
  { where: 'within an inside fence', rules: one, outline: square(4.5, 5), said: invalid },
  { where: 'across itself', rules: [], outline: ring([0, 0], [1, 1], [1, 0], [0, 1]), said: invalid },
  {
    where: 'around a fence',
    rules: one,
    outline: square(0, 10),
    added: 'Fence 2 out',
    said: ['only outside area can be selected'],
  },
  { where: 'within the outside fence', rules: innerAndOuter, outline: square(1, 2), added: 'Fence 3 in', said: [] },
  { where: 'across the outside fence', rules: innerAndOuter, outline: square(9, 12), added: 'Fence 3 in', said: [] },
  { where: 'apart from the outside fence', rules: innerAndOuter, outline: square(20, 21), said: invalid },
  { where: 'around the outside fence', rules: innerAndOuter, outline: square(-1, 11), said: invalid },
  { where: 'between the two', rules: innerAndOuter, outline: square(3, 7), said: invalid },
])('a fence drawn $where', ({ rules, outline, added, said }) => {
  show(rules);
  draw(outline);
  // Fences are appended, so a new one takes the index after the loaded rules: with two rules it is
  // summary()[2], "Fence 3 in". After a refusal that place is undefined.
  expect([summary()[rules.length], notices]).toEqual([added, said]);
  // Drawing mode has to be closed after a refusal just as after an accepted fence.
  expect([service.drawHandler(), TestBed.inject(DrawingManagerService).activeDrawingMode()]).toEqual([
    undefined,
    undefined,
  ]);
});

test('an edit is not held against its own old outline, and stays open when refused', () => {
  show([rule(square(0, 10), false), rule(square(9, 12))]);
  const { insidePoint } = service.allPolygons()[1];
  service.startEditingPolygon({ ...insidePoint, currentPointType: true });
  // Square 11 to 14 has no area in common with the outside fence, 0 to 10. It does overlap the
  // edited fence's old outline, 9 to 12, which must not count as a connection.
  moveCorners(square(11, 14));
  service.saveEditedPolygon(insidePoint);
  expect(notices).toEqual([expect.stringContaining('Disjointed fences')]);
  expect([service.isEditMode(), service.isVirtualFenceChanged()]).toEqual([true, false]);
  expect(service.objection()).toBe('Virtual Fence Map: save the edited fence first');

  // This outline meets the outside fence between 8 and 10. It also encloses the old outline, 9 to
  // 12, which would be refused as lying around a fence if the edited fence were compared with
  // itself.
  moveCorners(square(8, 14));
  service.saveEditedPolygon(insidePoint);
  expect(service.constructionRules()[1]).toEqual(rule(square(8, 14)));
  expect([service.isEditMode(), service.objection()]).toEqual([false, undefined]);
});

test('a refused OUT changes no fence, an accepted one is stored on saving, and undo ends an edit fully', async () => {
  show();
  const list = await render(FenceListComponent);
  await click('Edit Fence 1');
  await click('OUT');
  await click('Save Fence 1');
  // Choosing OUT while another fence is already the outside one is refused on the click and again
  // on saving, so two equal notices are expected and both fences keep their side.
  expect(notices).toEqual(Array(2).fill(expect.stringContaining('Only one such fence is permitted.')));
  expect([summary(), service.isVirtualFenceChanged()]).toEqual([['Fence 1 in', 'Fence 2 out'], false]);

  service.cancelNewPolygonCreation();
  // With the outside fence removed, its place is free and Fence 1 may become the outside fence.
  // The shared outsidePoint is enough to find the fence to delete.
  service.deletePolygon(outsidePoint);
  await settle();
  await click('Edit Fence 1');
  await click('OUT');
  // A window that is narrow for a moment takes the list away and brings another one.
  list.destroy();
  // The first list is destroyed in the middle of the edit, so the second can show OUT as chosen
  // only if the choice is held outside the component.
  await render(FenceListComponent);
  expect(texts('.mat-button-toggle-checked')).toEqual(['OUT']);
  await click('Save Fence 1');
  expect(service.constructionRules()).toEqual([rule(square(4, 6), false)]);

  await click('Edit Fence 1');
  await click('Undo changes');
  // Undo goes back to the rules first loaded, not just to those before the last edit: the deleted
  // outside fence returns as well.
  expect([service.constructionRules(), service.isVirtualFenceChanged()]).toEqual([innerAndOuter, false]);
  expect([service.isEditMode(), TestBed.inject(DrawingManagerService).activeDrawingMode()]).toEqual([false, undefined]);
});

test('an outside-area fence is known as one without a map, and removing the last fence clears the device', async () => {
  // No map is attached in this test, so the side of each fence has to be known from its rule
  // alone.
  service.initialize(innerAndOuter);
  service.resetToDefaultVirtualFence();
  expect([summary(), service.isVirtualFenceChanged()]).toEqual([['Fence 1 in', 'Fence 2 out'], false]);
  for (const fence of service.allPolygons()) service.deletePolygon(fence.insidePoint);
  // Having no fences left is still a complete command, since sending it removes the fences from
  // the device. That is why the service is expected to be empty and filled at once.
  expect([service.isEmptyVirtualFence(), service.isVirtualFenceFilled()]).toEqual([true, true]);
  await render(FenceListComponent, { collarCount: 2 });
  expect(texts('.note')).toEqual(['This command removes the virtual fences on the device.']);
});

test('a fence that is drawn and deleted again is no change', () => {
  show([]);
  draw(square(4, 6));
  service.deletePolygon(service.allPolygons()[0].insidePoint);
  expect(service.isVirtualFenceChanged()).toBe(false);
});

test('commands share the fences that each of them has, however often', () => {
  // Gives the number of fences left after each list has been treated as the rules of one command.
  const count = (...lists: (typeof one | undefined)[]) =>
    dataAsPolygonStructure(lists.map((virtualFenceConstructionRules) => ({ virtualFenceConstructionRules }))).length;
  // A fence listed twice in one command counts once. The square 4 to 6 in "one" and in
  // innerAndOuter are separate objects, so sharing has to go by value. A command without rules
  // shares nothing, which makes the last count 0.
  expect([count([...one, ...one]), count(innerAndOuter, one), count([...one, ...one], undefined)]).toEqual([1, 1, 0]);
});

test('a KML file gives named fences, each checked against those before, with a point well within a hollow one', async () => {
  // A U shape with walls and floor one degree thick: the middle of its bounds, 24.5 and 4.5, lies
  // in the gap, so taking that as the inside point would put it outside the fence.
  const hollow = ring([20, 0], [29, 0], [29, 9], [28, 9], [28, 1], [21, 1], [21, 9], [20, 9]);
  const placemarks = Object.entries({ Meadow: square(0, 4), Pond: square(1, 2), Valley: hollow }).map(
    ([name, outline]) => {
      // KML rings repeat their first corner at the end. The fence read back is expected to equal
      // the open ring, so the repeated corner has to be dropped.
      const coordinates = [...outline, outline[0]].map(({ lat, lng }) => `${lng},${lat}`).join(' ');
      return `<Placemark><name>${name}</name>${kmlPolygon(coordinates)}</Placemark>`;
    },
  );
  const alert = vi.spyOn(window, 'alert').mockImplementation(() => {});
  show([]);
  await upload('fences.kmz', '');
  expect(alert).toHaveBeenCalledExactlyOnceWith('Please select a valid .kml file.');
  await upload('broken.kml', '<kml><Placemark>');
  await upload('fences.KML', `<kml>${placemarks.join('')}</kml>`);
  // Pond lies within Meadow, which comes earlier in the file, so it alone is refused and Valley
  // still loads. The broken file leaves neither a fence nor a notice, and the ending .KML is
  // accepted in capitals.
  expect([summary(), notices]).toEqual([['Meadow in', 'Valley in'], ['Pond creation not possible.']]);
  expect(service.allPolygons()[1].fencePoints).toEqual(hollow);
  expect(isWithin(service.allPolygons()[1].insidePoint, hollow, true)).toBe(true);
});

test.each([
  { meanwhile: 'another collar is opened', change: () => service.initialize(one), isEditing: false },
  {
    meanwhile: 'a fence is edited',
    change: () => service.startEditingPolygon({ ...service.allPolygons()[0].insidePoint, currentPointType: true }),
    isEditing: true,
  },
])('a KML file changes nothing when $meanwhile before it is read', async ({ change, isEditing }) => {
  show(one);
  // Left without await on purpose: the change has to happen between choosing the file and the end
  // of its reading.
  const isRead = upload('herd.kml', kmlPolygon('20,20 22,20 22,22 20,20'));
  change();
  await isRead;
  // In the first case the same fences are loaded again, yet the file is still turned away.
  // Comparing fence values would miss that, so the loading itself has to count as a change.
  expect([service.constructionRules(), service.isEditMode()]).toEqual([one, isEditing]);
  expect(notices).toEqual(['herd.kml was not loaded: the fences have changed meanwhile.']);
});

test('a KML fence across the date line is the one that could be drawn there', async () => {
  show([]);
  const corners = '179.5,70 -177.5,70 -177.5,71 179.5,71 179.5,70';
  await upload('a.kml', `<kml><Placemark>${kmlPolygon(corners)}</Placemark></kml>`);
  // Corners past the date line continue upwards: -177.5 becomes 182.5. The fence is then 3 degrees
  // wide instead of reaching 357 degrees round the other way.
  expect(service.constructionRules()).toEqual([rule(ring([179.5, 70], [182.5, 70], [182.5, 71], [179.5, 71]))]);
});

test('the polygons of a KML multi-geometry are refused, and lines and points go with the undo', async () => {
  // A closed triangle that serves as polygon or line: corners(10) runs 10,0 to 14,0 to 14,4 and
  // back to 10,0.
  const corners = (from: number) => `${from},0 ${from + 4},0 ${from + 4},4 ${from},0`;
  const polygon = (from: number) => kmlPolygon(corners(from));
  const line = `<LineString><coordinates>${corners(20)}</coordinates></LineString>`;
  const shapes = () => {
    let count = 0;
    // L.Path covers polygons, lines and circle markers, but not tiles, layer groups or icon
    // markers, so only drawn shapes are counted.
    map.eachLayer((layer) => (count += Number(layer instanceof L.Path)));
    return count;
  };
  const load = (single: string, ...parts: string[]) => {
    const multiple = `<Placemark><name>Reserve</name><MultiGeometry>${parts.join('')}</MultiGeometry></Placemark>`;
    return upload('a.kml', `<kml><Placemark><name>Meadow</name>${single}</Placemark>${multiple}</kml>`);
  };
  show([]);
  // Without a polygon in the file not even the lines appear on the map.
  await load(line, line);
  expect([summary(), shapes(), notices]).toEqual([[], 0, []]);
  await load(polygon(0), polygon(10), line, '<Point><coordinates>8,8</coordinates></Point>');
  expect([summary(), shapes(), notices]).toEqual([['Meadow in'], 3, ['Reserve creation not possible.']]);
  service.resetToDefaultVirtualFence();
  expect([summary(), shapes()]).toEqual([[], 0]);
});

test('a KML file with any damage gives fences on the globe, or a notice', generated, () => {
  const shapes = [
    kmlPolygon('0,0 4,0 4,4 2,5 0,4 0,0'),
    kmlPolygon('3,3,10 8,3,10 8,8,10 3,8,10'),
    kmlPolygon('-1,-1 9,-1 9,9 -1,9 -1,-1'),
    '<Point><coordinates>1,2</coordinates></Point>',
    '<MultiGeometry><LineString><coordinates>1,2 3,4</coordinates></LineString><Point><coordinates>5,6</coordinates></Point></MultiGeometry>',
  ];
  // Damage to the markup ends the reading at once, so most cases have it between the tags.
  const parts = shapes.map((shape) => {
    // Splits between markup and text, so "<name>Meadow</name>" falls into the opening tag,
    // "Meadow" and the closing tag. Only pieces that begin with a digit or a minus, the
    // coordinates, are then damaged.
    const pieces = `<Placemark><name>Meadow</name>${shape}</Placemark>`.split(/(?<=>)(?=[^<])|(?<=[^>])(?=<)/);
    const damaged = pieces.map((piece) =>
      /^[-\d]/.test(piece) ? damagedText(fc.constant(piece)) : fc.constant(piece),
    );
    return fc.tuple(...damaged).map((texts) => texts.join(''));
  });
  const files = fc.array(fc.oneof(...parts), { minLength: 1, maxLength: 3 }).map((all) => `<kml>${all.join('')}</kml>`);
  show([]);
  // With weights of 3 to 1, about three quarters of the cases have damage in the coordinates only
  // and the rest anywhere in the file.
  return expectResultOrClearError(fc.oneof({ arbitrary: files, weight: 3 }, damagedText(files)), async (text) => {
    // The cases all run on one service and one map, so fences and notices of the case before have
    // to go first.
    service.resetVirtualFence();
    notices.length = 0;
    await upload('fences.kml', text);
    const points = service.allPolygons().flatMap(({ fencePoints, insidePoint }) => [insidePoint, ...fencePoints]);
    // Longitudes may pass 180 because an outline across the date line stays in one piece. The
    // condition is negated as a whole so that NaN, for which each comparison is false, is caught
    // too.
    expect(points.filter(({ lat, lng }) => !(Math.abs(lat) <= 90 && Math.abs(lng) <= 360))).toEqual([]);
    // A notice is thrown so that the helper judges its wording as it would an error.
    if (notices.length > 0) throw notices[0];
  });
});

test("a dialog's own map leaves the editor beneath it working", () => {
  show(one);
  // The child injector gives the dialog its own map and fence services, while anything it doesn't
  // provide still comes from the test bed.
  const dialog = Injector.create({ providers: provideOwnMap(), parent: TestBed.inject(Injector) });
  const dialogMap = attachMap({}, dialog.get(MapService));
  dialog.get(VirtualFenceService).initialize(innerAndOuter, true);
  dialog.get(VirtualFenceService).setMap(dialogMap);
  dialog.get(VirtualFenceService).destroyMap();
  dialog.get(MapService).reset(dialogMap);
  draw(square(7, 8));
  // The dialog loaded an outside fence, so an "out" here would mean that the two services share
  // their fences.
  expect(summary()).toEqual(['Fence 1 in', 'Fence 2 in']);
  expect(map.hasLayer(TestBed.inject(MapService).layers.polygons)).toBe(true);
});

test('the read-only view says why it shows no map', async () => {
  const view = await render(VirtualFenceViewComponent, { readonly: true, hideConstructionRules: true });
  const message = () => texts('p, quillmark-alert');
  expect([message(), texts('mat-divider')]).toEqual([[], []]);
  await setInputs(view, { defaultVirtualFenceConstructionRules: one, notAvailableForIds: [101, 102] });
  expect(message()).toEqual(['Virtual fence construction rules are not available for collar IDs: 101, 102.']);
  // The rules reach the service even while the view shows the message in place of the map.
  expect(service.constructionRules()).toEqual(one);
  service.onSetEmptyVirtualFence();
  // No input changes here, so the new message has to come from the state of the service.
  await setInputs(view, {});
  expect(message()).toEqual(['Virtual fence construction rules are cleared!']);
});

// Both bands have their middle at 5,5. Fences are looked up by their inside point, so using the
// plain middle for both would make them one and the same.
test('two fences that cross in their middles stay two, also when their rules are loaded again', () => {
  show([]);
  draw(ring([0, 4], [10, 4], [10, 6], [0, 6]));
  draw(ring([4, 0], [6, 0], [6, 10], [4, 10]));
  service.initialize(service.constructionRules());
  expect(summary()).toEqual(['Fence 1 in', 'Fence 2 in']);
});

test('a fence drawn on a copy of the world is kept where collars are, and shown where the view is', () => {
  const outline = (west: number, east: number) => ring([west, 60], [east, 60], [east, 64], [west, 64]);
  show([]);
  map.setView([62, 190], 5);
  draw(outline(186, 198));
  // Longitudes 186 to 198 are stored 360 lower, as -174 to -162, while the shape on the map stays
  // at 192, next to the view's 190.
  expect(service.constructionRules()).toEqual([rule(outline(-174, -162))]);
  const shownAt = () => TestBed.inject(MapService).layers.polygons.getBounds().getCenter().lng;
  expect([map.getCenter().lng, shownAt()]).toEqual([190, 192]);
  map.setView([62, -170], 5);
  expect(shownAt()).toBe(-168);

  // Across the date line the outline stays in one piece, and is still told to lie around or within its neighbours.
  draw(outline(175, 183));
  // The outline is kept past 180 instead of being split or wrapped, which puts the middle of 175
  // and 183 at 179.
  expect(service.constructionRules()[1]).toMatchObject({
    insidePoint: { longitude: 179 },
    fencePoints: outline(175, 183).map(({ lat, lng }) => ({ latitude: lat, longitude: lng })),
  });
  // On the scale of the fence before, this outline runs from 181 to 182 and so lies within 175 to
  // 183. Comparing the raw numbers, -179 with 175, would miss that.
  draw(ring([-179, 61], [-178, 61], [-178, 62], [-179, 62]));
  expect([summary(), notices]).toEqual([['Fence 1 in', 'Fence 2 in'], invalid]);

  // Rules may also arrive a whole turn too high: 186 has to come back as -174.
  const copied = (point: CoordinateDto) => ({ ...point, longitude: point.longitude + 360 });
  const [{ insidePoint, fencePoints }] = service.constructionRules();
  service.initialize([{ insidePoint: copied(insidePoint), fencePoints: fencePoints.map(copied) }]);
  expect(service.constructionRules()).toEqual([rule(outline(-174, -162))]);
});

test('fences on both sides of the date line are looked at together, and one under edit stays with the view', async () => {
  const east = ring([-179.9, 0], [-179.8, 0], [-179.8, 0.1]);
  show([rule(ring([179.8, 0], [179.9, 0], [179.9, 0.1])), rule(east)]);
  service.displayFetchedPolygons(service.allPolygons());
  // On one scale the fences reach from 179.8 to 180.2, so their middle is 180. Raw longitudes
  // would give a middle near 0, on the other side of the globe.
  await eventually(() => expect(map.getCenter().lng).toBeCloseTo(180));

  const { insidePoint } = service.allPolygons()[1];
  service.startEditingPolygon({ ...insidePoint, currentPointType: true });
  map.setView([0, -179], 10);
  // Geoman also sets handles halfway between corners. Without them a triangle has three, and more
  // would mean that handles were left behind when the view moved.
  const corners = () => [...map.getContainer().querySelectorAll('.marker-icon:not(.marker-icon-middle)')];
  expect(corners()).toHaveLength(3);
  const edited: L.LatLng[] = [];
  map.eachLayer((layer) => layer instanceof L.Polygon && layer.pm?.enabled() && edited.push(...pointsOf(layer)));
  // The edited outline follows the view to -179 instead of staying at 180.1. Shifting by 360 can
  // leave rounding errors, hence closeTo, but the rule saved below has to be exact again.
  expect(edited.map(({ lng }) => lng)).toEqual(east.map(({ lng }) => expect.closeTo(lng)));
  service.saveEditedPolygon(insidePoint);
  expect(service.constructionRules()[1]).toEqual(rule(east));
});

test('a fence that was opened for editing but not moved is no change, wherever its inside point lies', () => {
  // The inside point is set by hand at 1,1. Working it out anew on closing the edit could move it
  // and make an untouched fence look changed.
  show([{ ...rule(square(0, 10)), insidePoint: { latitude: 1, longitude: 1 } }]);
  service.startEditingPolygon({ ...service.allPolygons()[0].insidePoint, currentPointType: true });
  service.destroyMap();
  expect([service.isVirtualFenceChanged(), service.isEditMode()]).toEqual([false, false]);
});

test('an open drawing or edit is taken as it stands when its map goes', () => {
  show([rule(square(0, 10))]);
  service.startEditingPolygon({ ...service.allPolygons()[0].insidePoint, currentPointType: true });
  moveCorners(square(0, 8));
  service.destroyMap();
  service.setMap(map);
  service.createNewPolygon();
  // The corners are clicked one by one and the outline is never closed, so destroyMap finds a
  // drawing that is still open.
  for (const latlng of square(20, 22)) map.fire('click', { latlng });
  service.destroyMap();
  expect(service.constructionRules()).toEqual([rule(square(0, 8)), rule(square(20, 22))]);
  expect(service.objection()).toBeUndefined();
});

test('a fence with more corners than a collar can hold is refused', () => {
  const circle = (corners: number) =>
    Array.from({ length: corners }, (_, corner) => {
      // Spreads the corners evenly round a circle of radius 1. The quotient stays below 1, so the
      // first corner isn't repeated.
      const angle = (corner / corners) * 2 * Math.PI;
      return { lat: Math.sin(angle), lng: Math.cos(angle) };
    });
  show([]);
  draw(circle(660));
  expect([summary(), notices]).toEqual([[], ['max 660 points allowed in virtual fence']]);
  // The most corners that are accepted is 659, as 660 are already refused. The refused drawing
  // uses up no number: this one is still Fence 1.
  draw(circle(659));
  expect(summary()).toEqual(['Fence 1 in']);
});
