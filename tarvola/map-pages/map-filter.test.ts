/*
 * Checks which filter a map without a toolbar goes by, through the parameters of its position
 * request. The map page, a dialog and the bare map are opened in turn, and the first two are
 * closed before the last one starts.
 */
import { TestBed } from '@angular/core/testing';
import { beforeAll, expect, test } from 'vitest';
import { PositionService } from '#web/items/positions/position.service';
import { UserService } from '#web/items/user/user.service';
import { supportMaps } from '#web/map/testing/test-map';
import { openDialog, render, settle } from '#web/shared/testing/screen';
import { frameProviders } from '#web/shell/testing/frame-providers';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { MapModalComponent } from './map-modal/map-modal.component';
import { MapPageComponent } from './map-page/map-page.component';
import { TarvolaMapComponent } from './tarvola-map/tarvola-map.component';

beforeAll(supportMaps);

test("a map without a toolbar takes the map page's filter, and not that of a dialog", async () => {
  // The 700 is a recognisable amount: it has to turn up as `lastX` in the final request.
  const preferences = { id: 1, mapMostRecentAmount: 700, mapMostRecentUnit: 'p' };
  fakeDesktopBridge({ user: { getPreferences: () => preferences } });
  TestBed.configureTestingModule({ providers: frameProviders() });
  TestBed.inject(UserService).load();
  const page = await render(MapPageComponent);
  // The page's filter has to outlive the page itself.
  page.destroy();
  // The dialog sets a filter too, but on the `MapFilterService` that it provides for itself.
  const { handle } = await openDialog(MapModalComponent, { id: 2, type: 'collar' });
  handle.close();
  await render(TarvolaMapComponent, { ids: [1], itemType: 'collar' });
  await settle();
  expect(TestBed.inject(PositionService).mapPositionsParams()).toMatchObject({ ids: [1], request: { lastX: 700 } });
});
