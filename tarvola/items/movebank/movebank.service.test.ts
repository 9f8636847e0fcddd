/*
 * Drives MovebankService against a fake phone bridge that records its calls, so the order and the
 * arguments of the requests can be compared as one list. The service keeps the account between
 * steps, which makes each step depend on the one before.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { settle } from '#web/shared/testing/screen';
import { fakePhoneBridge } from '#web/testing/fake-bridges';
import { answer, setUpItems } from '../testing/item-test-bed';
import { MovebankService } from './movebank.service';

test('the account is created once and then edited; forwarding changes only on "Proceed"', async () => {
  const account = (movebankUsername: string) => ({ movebankUsername });
  const get = () => ({ deviceList: [{ idDevice: 4, forwardData: true }] });
  const shell = fakePhoneBridge({ movebank: { set: account, update: account, addDevices: (ids) => ids, get } });
  setUpItems();
  const movebank = TestBed.inject(MovebankService);
  for (const name of ['first', 'second']) {
    movebank.setUsername(name);
    await settle();
  }
  // Cancel must leave no trace in the calls, while Proceed adds the device and then reads the
  // account again.
  for (const button of ['Cancel', 'Proceed']) {
    movebank.toggleDevice(4, false);
    await answer(button);
  }
  expect(shell.calls).toEqual([
    ['movebank.set', 'first'],
    ['movebank.update', 'second'],
    ['movebank.addDevices', [4]],
    ['movebank.get'],
  ]);
  expect(movebank.enabledMap().get(4)).toBe(true);
});
