/*
 * Opens two commands one after the other on the commands page and checks where the map is fitted
 * for each. The fences lie far apart, at latitudes 10 and 50, so a map still fitted to the earlier
 * command would be noticed.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test, vi } from 'vitest';
import type { CustomerCommandDto } from '#common/records/schedules/command';
import { MapCoversService } from '#web/map/library/covers/map-covers.service';
import { supportMaps } from '#web/map/testing/test-map';
import { eventually, render } from '#web/shared/testing/screen';
import { frameProviders } from '#web/shell/testing/frame-providers';
import { TableSelectionService } from '#web/table/selection/table-selection.service';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { CommandsPageComponent } from './commands-page.component';

function fenceCommand(idCommand: number, latitude: number): CustomerCommandDto {
  // For latitude 10 the corners lie at 10, 11 and 10, a triangle whose southern edge is the
  // latitude passed in. That edge is what the test reads back.
  const fencePoints = [0, 1, 2].map((corner) => ({ latitude: latitude + (corner % 2), longitude: corner }));
  const insidePoint = { latitude: latitude + 0.5, longitude: 1 };
  const virtualFenceConstructionRules = [{ insidePoint, fencePoints }];
  return {
    idCommand,
    idDevice: 1,
    deviceClassWithOwnIdPool: 'COLLAR',
    commandState: 'CREATED',
    virtualFenceConstructionRules,
  };
}

test('the map of a command shows its fences, not the place of those before', async () => {
  await supportMaps();
  fakeDesktopBridge({ command: { get: () => [fenceCommand(1, 10), fenceCommand(2, 50)], count: () => 2 } });
  TestBed.configureTestingModule({ providers: [frameProviders()] });
  const fit = vi.spyOn(TestBed.inject(MapCoversService), 'fit');
  await render(CommandsPageComponent);
  const openAndFit = async (idCommand: number) => {
    // Without clearing, the first call would still be the one for the command opened before.
    fit.mockClear();
    TestBed.inject(TableSelectionService).singleSelection.select(idCommand);
    return eventually(() => {
      TestBed.tick();
      // Until the map has been fitted there is no first call, so this throws and the wait goes on.
      return fit.mock.calls[0][1].getSouth();
    });
  };
  expect([await openAndFit(1), await openAndFit(2)]).toEqual([10, 50]);
});
