/*
 * Checks how a camera number leads to a type and its formats, with the type list answered and the
 * other catalogue lists failing.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { setUpItems } from '../testing/item-test-bed';
import { DeviceDataService } from './device-data.service';

test('a camera has the formats of the first type whose range holds it, also when other lists fail to load', () => {
  const { http } = setUpItems();
  const catalogue = TestBed.inject(DeviceDataService);
  const video = (formatId: number, information: string) => ({ formatId, information, cameraScheduleRuleType: 'VIDEO' });
  catalogue.load();
  http
    .expectOne('/device-storage/device-types')
    .flush([
      { id: 'collar' },
      { id: 'old', minCameraId: 10, maxCameraId: 20, cameraFormats: [video(1, 'VGA'), video(2, 'HD')] },
      { id: 'new', minCameraId: 15, cameraFormats: [] },
    ]);
  // Failed lists have to end their loading too, or isLoading would stay true.
  for (const request of http.match(() => true)) request.flush(null, { status: 500, statusText: 'Down' });

  expect(catalogue.isLoading()).toBe(false);
  // Number 20 lies in both ranges and gets the earlier type; 21 is beyond the first range.
  expect([undefined, 9, 20, 21].map((id) => catalogue.cameraType(id)?.id)).toEqual([
    undefined,
    undefined,
    'old',
    'new',
  ]);
  expect(catalogue.videoFormats(10)).toEqual([
    { value: 2, label: 'HD' },
    { value: 1, label: 'VGA' },
  ]);
  // An empty list means a known type without photo formats, undefined that no type was found.
  expect([catalogue.photoFormats(10), catalogue.photoFormats(9)]).toEqual([[], undefined]);
});
