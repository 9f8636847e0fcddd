/*
 * Checks that the selected tab survives a change of collar in the same rendered layout, and that
 * the layout falls back to Events when the new collar has no Telemetry tab.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import { AppRemoteCommandProviderService } from '#web/remote-commands/command/app-remote-command-provider.service';
import { RemoteCommandProviderService } from '#web/remote-commands/command/remote-command-provider';
import { click, render, setInputs, settle, texts } from '#web/shared/testing/screen';
import { frameProviders } from '#web/shell/testing/frame-providers';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { CollarDetailsLayoutComponent } from './collar-details-layout.component';

test('the Telemetry tab stays open for the next collar, unless that one has none', async () => {
  const schedules = [{ scheduleType: 'GPS' } as const];
  // Collars 1 and 2 come back with a GPS schedule and collar 3 without one, which is the only
  // difference between them.
  fakeDesktopBridge({ item: { get: (_kind, id) => (id === 3 ? { id } : { id, schedules }) } });
  TestBed.configureTestingModule({
    providers: [
      frameProviders(),
      { provide: RemoteCommandProviderService, useExisting: AppRemoteCommandProviderService },
    ],
  });
  // The cached collars hold bare ids, so schedules can only come from the fake bridge.
  TestBed.inject(ItemEntityServices).collar.addAllToCache([{ id: 1 }, { id: 2 }, { id: 3 }]);
  const view = await render(CollarDetailsLayoutComponent, { collarId: 1 });
  await settle();
  await click('Telemetry');
  // Changes the input of the existing view instead of rendering anew, since a new view would lose
  // the open tab.
  const openTab = async (collarId: number) => {
    await setInputs(view, { collarId });
    await settle();
    return texts('[role="tab"][aria-selected="true"]')[0];
  };
  // The awaits run in order: collar 2 first, then 3.
  expect([await openTab(2), await openTab(3)]).toEqual(['Telemetry', 'Events']);
});
