/*
 * Runs the terminal service against a simulated handheld terminal and looks at its answers, the
 * live record, the database and the terminal's own memory. The first three tests cover changes
 * that succeed or whose answer fails. The last one sends requests that must be refused and
 * compares the stored collars before and after.
 */
import { expect, test } from 'vitest';
import type { TerminalEntry } from '#common/records/devices/terminal';
import { PositionEntity } from '#desktop/database/entities/events/position.entity';
import { DeleteQuery } from '#desktop/database/queries/delete.query';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { hourlyFixes, userValue } from '../testing/use-pipeline';
import { TerminalConnectionService as service } from './terminal-connection.service';
import { useConnections } from './testing/use-connections';

const { control, find, plug, sent } = await useConnections();
const command = [userValue(2, 4, '3')];

test("an owner adds a collar, downloads a collar's data, and leaves it a command and a schedule", async () => {
  const terminal = await plug('terminal');
  expect(await service.addCollar(terminal, 41001)).toContainEqual(expect.objectContaining({ deviceId: 41001 }));
  // Empties the table, so that the first row found below can only come from this download.
  await DeleteQuery.all(PositionEntity);
  await service.downloadData(terminal, 41002, 'POSITION');
  // The keys are positions in the sent arguments: 0 is the terminal, 1 the percentage, 4 the
  // collar and 5 the kind of data.
  expect(sent('onProgress').at(-1)).toMatchObject({ 0: { deviceId: 901 }, 1: 100, 4: 41002, 5: 'POSITION' });
  // The position belongs to the collar, not to the terminal that delivered it.
  expect((await SelectQuery.all(PositionEntity))[0]).toMatchObject({ idDevice: 41002, originCode: 'TERMINAL' });

  await service.setRemoteParameterCommand(terminal, 41001, command);
  expect(await service.getRemoteParameterCommand(terminal, 41001)).toEqual(command);
  await service.setSchedule(terminal, 41001, hourlyFixes());
  expect(await service.getSchedule(terminal, 41001, 'GPS')).toMatchObject({ rules: [{ periodLength: 1440 }] });
  // An empty rule list goes to clearSchedule, hence no schedule is found afterwards.
  await service.setSchedule(terminal, 41001, { scheduleType: 'GPS', rules: [] });
  expect(await service.getSchedule(terminal, 41001, 'GPS')).toBeUndefined();
});

test.each([
  ['whose answer is lost', { command: 'writeStoredCommand', kind: 'shortAnswer' }],
  ['that cannot be read again', { command: 'readStoredCommand', kind: 'refused' }],
] as const)('a command %s is listed all the same', async (_case, fault) => {
  const terminal = await plug('terminal');
  control.addFault({ device: 'terminal', ...fault });
  // The caller gets the error in both cases, though the terminal may hold the command by then.
  await expect(service.setRemoteParameterCommand(terminal, 41003, command)).rejects.toBeDefined();
  const entry = () => find('terminal')?.terminal?.find(({ deviceId }) => deviceId === 41003);
  // Polled, because the entry may come into the list after the request has already failed.
  await expect.poll(entry).toMatchObject({ writeParameterCommand: command });
});

test('clearing one kind of data leaves the others, and removing a collar leaves the other collars', async () => {
  const terminal = await plug('terminal');
  // The kinds with a non-zero amount on collar 41002. A collar that is not listed gives an empty
  // list.
  const kindsOn = (entries: TerminalEntry[]) =>
    entries
      .find(({ deviceId }) => deviceId === 41002)
      ?.availableData?.filter(({ amount }) => amount)
      .map(({ type }) => type) ?? [];
  const kinds = kindsOn(await service.getStoredCollars(terminal));
  const others = kinds.filter((kind) => kind !== 'POSITION');
  expect(kinds).toContain('POSITION');
  // Without another kind on the collar, the test could not show that clearing positions spares the
  // rest.
  expect(others).not.toEqual([]);
  expect(kindsOn(await service.clearDataType(terminal, 41002, 'POSITION'))).toEqual(others);
  expect(kindsOn(await service.clearDataAll(terminal, 41002))).toEqual([]);

  expect(await service.eraseTelemetry(terminal, 41002)).toEqual({ success: true });
  expect(await service.readTelemetry(terminal, 41002)).toEqual([]);
  expect(await service.removeCollar(terminal, 41002)).toEqual({ success: true });
  const collars = (await service.getStoredCollars(terminal)).filter(({ type }) => type === 'collar');
  expect(collars.map(({ deviceId }) => deviceId)).toEqual([41003, 41005]);
});

test('a refused request changes nothing on the terminal', async () => {
  const [terminal, transmitter, collar] = [
    await plug('terminal'),
    await plug('releaseTransmitter'),
    await plug('collar'),
  ];
  // A copy, so that a later change to the inspected object cannot alter what it is compared with.
  const before = structuredClone(control.inspect('terminal'));
  const readOnly = 41005;
  const refusals: [() => Promise<unknown>, string][] = [
    [() => service.addCollar(terminal, readOnly), 'unauthorized'],
    [() => service.downloadData(terminal, readOnly, 'POSITION'), 'unauthorized'],
    [() => service.setRemoteParameterCommand(terminal, readOnly, command), 'unauthorized'],
    [() => service.setSchedule(terminal, readOnly, hourlyFixes()), 'unauthorized'],
    [() => service.addCollar(transmitter, 41001), 'unauthorized'],
    [() => service.addDropOff(terminal, 69999), 'unauthorized'],
    [() => service.getStoredCollars(collar), 'invalid input'],
    [() => service.clearDataType(terminal, 41002, 'DEBUG_LOGS'), 'invalid input'],
    [() => service.getSchedule(terminal, 41002, JSON.parse('"LUNCH"')), 'unknown schedule type'],
    [() => service.appendRemoteParameterCommand(terminal, 41002, [{ ...command[0], parameterId: 'x' }]), 'not found'],
  ];
  // One after the other, with the source of the request as the message, so a failure names its
  // request.
  for (const [request, error] of refusals) await expect(request(), String(request)).rejects.toBe(error);
  expect(control.inspect('terminal').collars).toEqual(before.collars);
});
