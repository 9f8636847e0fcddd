/*
 * Follows the delete action of one row from disabled to confirmed, against simulated device calls.
 * The data read is held open by the test, which thereby decides when the download ends.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import type { AvailableDataEntry } from '#common/records/devices/device-data';
import { click, control, render } from '#web/shared/testing/screen';
import { DataDownloadService } from '../../download/data-download.service';
import { connectDevices, connectedCollar, success } from '../../testing/connected-devices';
import { heldCalls } from '../../testing/held-calls';
import { MultiDataComponent } from './multi-data.component';

test('a row deletes nothing before its download has ended', async () => {
  const collar = connectedCollar(11, { availableData: [{ type: 'POSITION', amount: 12, unit: 'events' }] });
  // Stays unanswered until `read.answer`, so the download is certain to be running at the first
  // check.
  const read = heldCalls<AvailableDataEntry>();
  const { shell } = await connectDevices([collar], {
    connection: { deleteData: () => success },
    connectionCall: { readData: read.handler },
  });
  await render(MultiDataComponent, { deviceConnections: [collar] });
  const isDisabled = () => control('Delete Data').hasAttribute('disabled');

  // Started on the injected service and not through the table, since only its state matters to the
  // row.
  TestBed.inject(DataDownloadService).onNormalDownload(11);
  await click('Actions');
  expect(isDisabled()).toBe(true);
  await read.answer({ type: 'POSITION', amount: 12 });
  expect(isDisabled()).toBe(false);

  // The first click only opens the confirmation; "Yes" triggers the call.
  await click('Delete Data');
  await click('Yes');
  expect(shell.callsTo('connection', 'deleteData')).toHaveLength(1);
});
