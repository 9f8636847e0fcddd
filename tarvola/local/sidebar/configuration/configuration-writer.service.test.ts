/*
 * Runs the configuration writer against connections whose replies the tests choose. The tests
 * check the order of the requests, what a failure does to those behind it, and which edits the
 * parameter store still holds afterwards. The store and the writer come from the same TestBed, so
 * a test can change the store while a write is under way and see how the writer takes it.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test, vi } from 'vitest';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import { user } from '#web/parameters/testing/parameter-records';
import { refuse } from '#web/items/testing/item-test-bed';
import { connectDevices, connectedCollar, success } from '../../testing/connected-devices';
import { LocalUnsavedChangesService } from '../drafts/local-unsaved-changes.service';
import { ConfigurationWriterService } from './configuration-writer.service';

const collar = connectedCollar(11);

test('requests go one at a time, past failures, and a refused camera is asked for', async () => {
  const steps: string[] = [];
  // Logs the name at the start and 'ended' a timer later, so two requests that overlapped would
  // leave two names in a row.
  const request = async (name: string, failure?: string) => {
    steps.push(name);
    await new Promise((resolve) => setTimeout(resolve));
    steps.push('ended');
    if (failure) throw new Error(failure);
    return success;
  };
  const { shell } = await connectDevices([collar], {
    connection: {
      // The writer reads the camera's id out of this wording, so the text has to match its
      // pattern.
      writeParameter: () => request('parameters', 'Need at least device manager permission to Camera 12.'),
      writeSchedule: (_device, { scheduleType }) => request(scheduleType, scheduleType === 'VHF' ? 'busy' : undefined),
      resetVirtualFence: () => request('no fence'),
    },
  });
  const askForPermission = vi
    .spyOn(TestBed.inject(DesktopFrontendProviderService), 'openRequestDevicePermissionModal')
    .mockReturnValue();

  // The empty fence list asks for a removal and adds the last request. The tests below leave
  // fenceRules out and so send none for the fence.
  await TestBed.inject(ConfigurationWriterService).write([collar], {
    parameters: [user('power', '0'), user('name', '')],
    schedules: [{ scheduleType: 'VHF' }, { scheduleType: 'GPS' }],
    fenceRules: [],
  });

  // Parameters go first, the schedules in the order given, the fence last, although both the
  // parameters and VHF fail on the way.
  expect(steps).toEqual(['parameters', 'VHF', 'GPS', 'no fence'].flatMap((name) => [name, 'ended']));
  // The string '0' is truthy, so it stays as data and is written as a value.
  expect(shell.callsTo('connection', 'writeParameter')[0][1]).toEqual([user('power', '0'), user('name')]);
  // The writer asks only when a single device is written, which is why this test passes one
  // collar.
  expect(askForPermission).toHaveBeenCalledWith([{ target: 'camera', ids: [12] }]);
});

// The stored value starts at 1 and the edit at 2. The act step runs while the write is under way,
// and edits lists what still counts as changed at the end. Typing 1 again leaves an edit, because
// 2 is the stored value by then.
test.each<{ meanwhile: string; act?(store: ParameterDataService): void; failure?: string; edits: unknown[] }>([
  { meanwhile: 'nothing happens', edits: [] },
  { meanwhile: 'another value is typed', act: (store) => store.record(user('power', '7')), edits: ['7'] },
  { meanwhile: 'the old value is typed', act: (store) => store.record(user('power', '1')), edits: ['1'] },
  { meanwhile: 'the device refuses', failure: 'busy', edits: ['2'] },
  {
    meanwhile: 'the edits are discarded',
    act: () => TestBed.inject(LocalUnsavedChangesService).clearEditors(),
    edits: [],
  },
  {
    meanwhile: 'another device is edited',
    // Loading replaces the list that the writer noted at its start, so it marks nothing as stored.
    // The 2 typed here remains an edit over 5, although a 2 has just been written.
    act(store) {
      store.init([user('power', '5')]);
      store.record(user('power', '2'));
    },
    edits: ['2'],
  },
])('a written value counts as stored, and when $meanwhile the edits are $edits', async ({ act, failure, edits }) => {
  await connectDevices([collar], { connection: { writeParameter: () => (failure ? refuse(failure) : success) } });
  const store = TestBed.inject(ParameterDataService);
  store.init([user('power', '1')]);
  store.record(user('power', '2'));

  // Not awaited yet: the call runs up to its first request, so the writer has already noted the
  // loaded list when act changes the store.
  const write = TestBed.inject(ConfigurationWriterService).write([collar], {
    parameters: store.changedParameterDataList(),
    schedules: [],
  });
  act?.(store);
  await write;
  expect(store.changedParameterDataList().map(({ data }) => data)).toEqual(edits);
});

test('a cancelled request is the last one, and what it held up stays an edit', async () => {
  const devices = [collar, connectedCollar(12)];
  const { shell } = await connectDevices(devices, {
    connection: { writeParameter: () => refuse('cancel (the device may have taken the change)') },
  });
  const store = TestBed.inject(ParameterDataService);
  store.init([user('power', '1')]);
  store.record(user('power', '2'));
  const parameters = store.changedParameterDataList();

  await TestBed.inject(ConfigurationWriterService).write(devices, { parameters, schedules: [{ scheduleType: 'GPS' }] });
  // Two devices with two steps each would make four requests. After the cancelled one the other
  // three are not sent, and both steps count as refused.
  expect(shell.callsTo('connection', 'writeParameter')).toHaveLength(1);
  expect(shell.callsTo('connection', 'writeSchedule')).toEqual([]);
  expect(store.changedParameterDataList()).toEqual(parameters);
});
