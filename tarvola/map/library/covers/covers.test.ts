/*
 * Checks the geometry that moves a popup out from under covers, then the fitting of bounds beside
 * a cover on a real map. The second test replaces the measured rectangles of the elements, and
 * runs the same steps at full and at half scale.
 */
import { DestroyRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import * as L from 'leaflet';
import { beforeEach, expect, test, vi } from 'vitest';
import { attachMap, supportMaps } from '../../testing/test-map';
import { type Area, freeParts, wayInto } from './areas';
import { MapCoversService } from './map-covers.service';

const area = (left: number, top: number, right: number, bottom: number): Area => ({ left, top, right, bottom });
const tree = area(0, 0, 260, 600);
const panel = area(500, 400, 750, 600);

beforeEach(supportMaps);

// In the fifth case the popup is 240 wide, just the gap from 260 to 500, and moves up 50 to end at
// 600. In the last, no free part holds 300 by 500, so it stays.
test.each([
  { popup: area(300, 100, 500, 300), way: [0, 0] },
  { popup: area(200, 100, 400, 300), way: [60, 0] },
  { popup: area(520, 250, 720, 450), way: [0, -50] },
  { popup: area(350, 350, 550, 550), way: [-50, 0] },
  { popup: area(200, 350, 440, 650), way: [60, -50] },
  { popup: area(200, 0, 500, 500), way: [0, 0] },
])('the shortest way out from under the covers is $way', ({ popup, way: [x, y] }) => {
  expect(wayInto(freeParts(area(0, 0, 800, 600), [tree, panel]), popup)).toEqual(L.point(x, y));
});

test.each([
  ['on a page', 1],
  ['while its dialog is growing', 0.5],
])('%s, bounds are fitted beside what covers the map, but not beside what lies beneath its dialog', (_when, scale) => {
  const map = attachMap();
  const covers = TestBed.inject(MapCoversService);
  const cover = document.createElement('div');
  const place = (element: HTMLElement, { right, bottom }: Area) =>
    Object.assign(element, { getBoundingClientRect: () => new DOMRect(0, 0, right * scale, bottom * scale) });
  // Leaflet divides the rectangle's width by this to get the scale: 400 / 800 gives 0.5.
  vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockReturnValue(800);
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(600);
  place(map.getContainer(), area(0, 0, 800, 600));
  place(cover, tree);
  covers.add(cover, TestBed.inject(DestroyRef));
  const bounds = L.latLngBounds([-10, -10], [10, 10]);
  const middle = () => {
    covers.fit(map, bounds, L.point(50, 50), { animate: false });
    // The fit waits for the next render, so the tick must come before the map is read.
    TestBed.tick();
    return map.latLngToContainerPoint([0, 0]).x;
  };
  // Half way between 25 pixels from the tree and 50 from the right edge.
  expect(middle()).toBeCloseTo((285 + 750) / 2, -1);

  const dialog = document.createElement('div');
  dialog.setAttribute('role', 'dialog');
  // The cover stays outside the dialog and no longer counts, which leaves the middle at (50 + 750)
  // / 2 = 400.
  dialog.append(map.getContainer());
  expect(middle()).toBeCloseTo(400, -1);
});
