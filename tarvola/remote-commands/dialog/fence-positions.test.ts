/*
 * Loads positions for two collars in turn through a faked desktop bridge, the second of which is
 * refused, and checks what remains on show.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { idsOf, refuse } from '#web/items/testing/item-test-bed';
import { settle } from '#web/shared/testing/screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { FencePositions } from './fence-positions';

test("after a failed load, a collar's fence map does not show the positions of the one before", async () => {
  fakeDesktopBridge({
    mapPosition: {
      // Collar 2 is refused and every other collar gets one entry without positions, so the
      // returned ids alone tell whose answer is shown.
      getByCollar: ({ deviceIds: [id] = [] }) => (id === 2 ? refuse('busy') : [{ id, positions: [] }]),
    },
  });
  const positions = TestBed.runInInjectionContext(() => new FencePositions());
  const load = async (...deviceIds: number[]) => {
    positions.load({ deviceIds });
    await settle();
    return [idsOf(positions.mapPositions()), positions.isLoading()];
  };
  expect(await load(1)).toEqual([[1], false]);
  // The list must be empty, not [1], and the loading flag must have fallen despite the failure.
  expect(await load(2)).toEqual([[], false]);
});
