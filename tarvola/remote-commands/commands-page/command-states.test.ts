/*
 * Tests how the state of a command is judged and shown, and how the page service keeps its list
 * and count right when commands are sent. The retry rule is checked as a plain function, the
 * service with and without a slow backend, and the time line by the text it renders.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import type { CustomerCommandDto } from '#common/records/schedules/command';
import { eventually, render, settle, texts } from '#web/shared/testing/screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import type { CommandSelection } from '../command/remote-command-rest.service';
import { isStillRetried } from './command-states';
import { RemoteCommandPageService } from './remote-command-page.service';
import { CommandTimeLineComponent } from './time-line/command-time-line.component';

/**
 * The fields that every case needs; each test spreads its own state over them.
 */
const command = { idCommand: 1, idDevice: 1, deviceClassWithOwnIdPool: 'COLLAR' } as const;

// The cases sit on both sides of each limit: over IRIDIUM 1 attempt is below 2, but 2 is not. An
// acknowledged command is no longer pending, and NB_IOT has no limit of its own, so it counts as 0
// and even 0 attempts are not below it.
test.each([
  ['SENT_TO_SERVER', 'IRIDIUM', 1, true],
  ['SENT_TO_SERVER', 'IRIDIUM', 2, false],
  ['SENT_TO_DEVICE', 'GSM_SMS', 4, true],
  ['SENT_TO_DEVICE', 'GSM_SMS', 5, false],
  ['ACKNOWLEDGED', 'IRIDIUM', 0, false],
  ['CREATED', 'NB_IOT', 0, false],
] as const)('%s over %s after %i attempts is retried: %s', (commandState, originCode, remoteSendAttempts, expected) => {
  expect(isStillRetried({ ...command, commandState, originCode, remoteSendAttempts })).toBe(expected);
});

test('a command that was sent is listed and counted once, also if it has been loaded since', () => {
  const service = TestBed.inject(RemoteCommandPageService);
  const { commandPage, commandCount } = service;
  const loaded: CustomerCommandDto = { ...command, commandState: 'CREATED' };
  commandPage.value.set([loaded]);
  commandCount.value.set(1);
  // Command 1 is in the list already, so just command 2 raises the count from 1 to 2.
  service.prepend([{ ...loaded, idCommand: 2 }, loaded]);
  expect([commandPage.value().map(({ idCommand }) => idCommand), commandCount.value()]).toEqual([[2, 1], 2]);
});

test('a list that was asked for before a command was sent does not take it away again', async () => {
  const stored: CustomerCommandDto[] = [{ ...command, commandState: 'CREATED' }];
  const late = Promise.withResolvers<void>();
  // The value is fixed when the request is made and handed over when the test resolves the
  // promise. The reply is thus out of date on arrival.
  const answer = <Value>(value: Value) => late.promise.then(() => value);
  fakeDesktopBridge({ command: { get: () => answer([...stored]), count: () => answer(stored.length) } });
  const service = TestBed.inject(RemoteCommandPageService);
  const selection: CommandSelection = { deviceClassWithOwnIdPool: 'COLLAR', deviceIds: [1] };
  service.commandCountParams.set(selection);
  service.commandPageParams.set({ ...selection, page: 0, count: 5, orderBy: 'insertTs', orderDirection: 'desc' });
  // Lets both requests start while one command is stored. Without this wait, their replies could
  // already contain the second.
  await settle();

  stored.unshift({ ...stored[0], idCommand: 2 });
  service.prepend([stored[0]]);
  // The replies now arrive with one command and a count of 1, and must not undo the command added
  // before.
  late.resolve();
  await eventually(() => expect(service.commandPage.isLoading()).toBe(false));
  expect([service.commandPage.value(), service.commandCount.value()]).toEqual([stored, 2]);
});

// A creation by user -1 shows no time, although insertTs is set. Attempts get a line at 1 but not
// at 0.
test.each([
  [{ commandState: 'CREATED', insertTs: '2024-03-01T23:30:00' }, ['Created', '2024-03-01 23:30:00']],
  [{ commandState: 'SENT_TO_SERVER', remoteSendAttempts: 0 }, ['Created', 'Sent', 'Not yet acknowledged']],
  [
    { commandState: 'CANCELED', remoteSendAttempts: 1, createdBy: -1, insertTs: '2024-03-01T23:30:00Z' },
    ['Created', 'Canceled', 'Attempts 1'],
  ],
])('the time line of %o', async (fields, lines) => {
  await render(CommandTimeLineComponent, { command: { ...command, ...fields } });
  expect(texts('.stage > div')).toEqual(lines);
});
