import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import type { CollarDto } from '#common/records/items/device';
import { DesktopService } from '#web/core/desktop/desktop.service';
import { click, eventually, settle, texts } from '#web/shared/testing/screen';
import { TableSelectionService } from '#web/table/selection/table-selection.service';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { answer, refuse, setUpItems } from '../testing/item-test-bed';
import { AirtimeService } from './airtime.service';

const iridium: CollarDto = {
  id: 1,
  role: 'OWNER',
  comType: 'IRIDIUM',
  networkStatus: 'DEACTIVATED',
  dataPlan: 'POOLED_TWELVE_KBYTE',
};
const gsm: CollarDto = { id: 2, role: 'DEVICE_MANAGER', comType: 'GSM', networkStatus: 'ACTIVATED' };

test.each<[CollarDto, boolean, boolean[]]>([
  [iridium, true, [true, false]],
  [iridium, false, [false, false]],
  [{ ...iridium, role: 'DATA_MANAGER' }, true, [false, false]],
  [gsm, true, [false, true]],
  [{ ...gsm, networkStatus: 'DEACTIVATED' }, true, [false, false]],
  [{ ...gsm, airtimeNetworkStatusChangeRequested: 'DEACTIVATED' }, true, [false, false]],
])('%j, online %s, may be activated and deactivated: %j', (device, isOnline, allowed) => {
  fakeDesktopBridge();
  setUpItems();
  TestBed.inject(DesktopService).isOnline.set(isOnline);
  const airtime = TestBed.inject(AirtimeService);
  expect([airtime.canActivate(device), airtime.canDeactivate(device)]).toEqual(allowed);
});

test('an activation with a fee is sent again once the user has agreed', async () => {
  const refusal = 'api POST to /x failed with error: client. Status: 400. Message: Monthly service fee: starts today.';
  const shell = fakeDesktopBridge({
    item: {
      activateDevices: (_kind, _ids, _changes, fee) => void (fee || refuse(refusal)),
      get: (_kind, id) => ({ id, networkStatus: 'ACTIVATED' }),
    },
  });
  const { cache } = setUpItems({ collar: [iridium] });
  TestBed.inject(AirtimeService).openModalForSingle('collar', iridium);
  await settle();
  expect(texts('p')[0]).toBe(
    'Are you sure you want to (re)activate Iridium for device(s) 1 under the Pooled 12 kB plan?',
  );
  await click('Activate');
  expect(texts('h2')).toEqual(['Activate Airtime Service', '(Re)Activation Fee Applies']);
  expect(texts('.prose')).toEqual(['Monthly service fee: starts today']);
  await answer('Confirm');
  await eventually(() => expect(cache.collar.entities()[0].networkStatus).toBe('ACTIVATED'));
  expect(shell.callsTo('item', 'activateDevices')).toEqual([
    ['collar', [1], true, false],
    ['collar', [1], true, true],
  ]);
});

test('a deactivation is asked for all ticked devices, names its consequences, and shows a second failure', async () => {
  const { http } = setUpItems({ collar: [gsm, { ...gsm, id: 3, role: 'READER' }] });
  const fail = async (flags: boolean, message: string) => {
    const request = http.expectOne(
      `/web/devices/collars/tarvola/deactivate-devices?confirmChanges=${flags}&confirmFeeForReactivation=${flags}`,
    );
    expect(request.request.body).toEqual([2, 3]);
    request.flush({ message }, { status: 400, statusText: 'Bad Request' });
    await settle();
  };
  TestBed.inject(TableSelectionService).selectMultiple([2, 3]);
  TestBed.inject(AirtimeService).openModalForSelected('collar');
  await settle();
  await click('Deactivate Permanently');
  await fail(false, 'Please confirm');
  expect(texts('.prose')[0]).toContain('will be charged • Reactivating airtimes for GSM is not possible');
  await answer('Confirm');
  await fail(true, 'Provider unavailable');
  expect(texts('[role=alert]')).toEqual(['Provider unavailable']);
});
