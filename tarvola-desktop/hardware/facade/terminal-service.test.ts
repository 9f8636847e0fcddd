/*
 * Exercises the terminal service on a connected terminal, number 901, which stores collars and
 * drop-offs of its own. Changes go through the service, and the checks look at the live record, at
 * the stored rows and at the commands for the cloud. Several tests read a second time from the
 * terminal, because a correct record alone would not show that the terminal itself has changed.
 */
import { expect, test } from 'vitest';
import { PositionEntity } from '#desktop/database/entities/events/position.entity';
import { ParameterDataEntity } from '#desktop/database/entities/parameters/parameter-data.entity';
import { DeleteQuery } from '#desktop/database/queries/delete.query';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { describeOnBoth } from '#desktop/database/testing/use-database';
import { entryOf } from '../pipes/terminal-entries';
import { ServiceHardware } from '../service.hardware';
import { hourlyFixes, usePipeline, userValue } from '../testing/use-pipeline';

const { connect, commands, devices, useSynchronised } = await usePipeline();
const { terminal: service } = ServiceHardware;

describeOnBoth('a handheld terminal', (home) => {
  useSynchronised(home);

  test('lists its collars before its drop-offs, and the cloud hears nothing of it', async () => {
    const terminal = await connect('terminal');
    // A function, so that each call sees the list as the record holds it at that moment.
    const ids = () => terminal.terminal?.map(({ deviceId }) => deviceId);
    expect(terminal).toMatchObject({ write: true, upload: false, device: { id: 901 } });
    expect(ids()).toEqual([41002, 41003, 41005, 61001]);
    expect(entryOf(terminal, 41002)?.parameterDataList).toBeDefined();
    expect(entryOf(terminal, 41005)?.parameterDataList, 'a legacy collar').toBeUndefined();

    await service.addCollar(terminal, 41001);
    await service.removeCollar(terminal, 41003);
    await service.addDropOff(terminal, 61002);
    await service.removeDropOff(terminal, 61001);
    // Collar 41001 was added last but stands first, and the collars still come before the
    // drop-off.
    expect(ids()).toEqual([41001, 41002, 41005, 61002]);
    // The list was read again without a reload, so the values of 41002 must have been carried
    // over.
    expect(entryOf(terminal, 41002)?.parameterDataList).toBeDefined();
    expect(commands()).toEqual([]);
  });

  test.each(['listCollars', 'listDropOffs', 'readStoredTelemetry', 'readStoredCommand', 'readStoredSchedule'] as const)(
    'a link lost during "%s" is no empty list, but a terminal may refuse to answer',
    async (command) => {
      const terminal = await connect('terminal');
      // The same command fails in two ways: a lost link must reject the whole read, while a
      // command the terminal does not support is passed over and the record still arrives.
      devices.control.addFault({ device: 'terminal', kind: 'absent', command });
      await expect(ServiceHardware.read.connection(terminal)).rejects.toMatch('not found');
      devices.control.addFault({ device: 'terminal', kind: 'notSupported', command });
      expect(await ServiceHardware.read.connection(terminal)).toMatchObject({ deviceId: 901 });
    },
  );

  test('its data is stored under the collar, and cleared only by a type that it knows', async () => {
    const connection = await connect('terminal');
    // Emptied so that the rows checked below can only come from this download.
    await DeleteQuery.all(PositionEntity);
    const call = await service.downloadDataCall({ connection, collarId: 41002, dataType: 'POSITION' });
    expect(await call.result).toMatchObject({ type: 'POSITION', latestRead: expect.any(String) });
    const origins = (await SelectQuery.all(PositionEntity)).map((row) => [
      row.idDevice,
      row.originCode,
      row.isUploaded,
    ]);
    // Each row becomes text such as "41002,TERMINAL,true", and the set folds equal rows into one.
    // A download without rows would give an empty set and fail.
    expect(new Set(origins.map(String))).toEqual(new Set(['41002,TERMINAL,true']));

    const positions = () => entryOf(connection, 41002)?.availableData?.find(({ type }) => type === 'POSITION')?.amount;
    await expect(service.clearData(connection, 41002, 'DEBUG_LOGS')).rejects.toBe('invalid input');
    // Asks the terminal again, since the refused clearing must have left the positions there and
    // not just in the record.
    await service.getStoredCollars(connection);
    expect(positions()).toBeGreaterThan(0);
    await service.clearData(connection, 41002, 'POSITION');
    // Accepts an amount of 0 as well as a missing entry.
    expect(positions()).toBeFalsy();
  });

  test('keeps commands and schedules for a collar', async () => {
    const terminal = await connect('terminal');
    const values = [userValue(2, 4, '3'), userValue(7, 1, '6')];
    await service.setRemoteParameterCommand(terminal, 41002, [values[0]]);
    // The first value was only set, not appended, so getting both back in order shows that
    // appending keeps what was there.
    expect(await service.appendRemoteParameterCommand(terminal, 41002, [values[1]])).toEqual(values);
    const schedule = await service.setSchedule(terminal, 41002, hourlyFixes());
    expect(schedule).toMatchObject({ userDefined: true, rules: [{ startTime: '2020-01-01T00:00:00Z' }] });
    expect(entryOf(terminal, 41002)).toMatchObject({ writeParameterCommand: values, schedules: [schedule] });

    await service.clearRemoteParameterCommand(terminal, 41002);
    await service.clearSchedule(terminal, 41002, 'GPS');
    const cleared = { writeParameterCommand: undefined, schedules: undefined };
    expect(entryOf(terminal, 41002)).toMatchObject(cleared);
    // The first check saw the record; this one reloads the configurations from the terminal.
    // Collar 41002 is first in the list, as 41001 is not added in this test.
    expect((await service.getStoredCollars(terminal))[0]).toMatchObject(cleared);
  });

  test('its telemetry is stored and sent only while it is newer than what is stored', async () => {
    const terminal = await connect('terminal');
    // With no stored values left, the first read counts as newer. The second brings the same
    // telemetry, so the rows must not double and no second command may appear.
    await DeleteQuery.parameterDatas('collar', 41002);
    const values = await service.readTelemetry(terminal, 41002, true);
    await service.readTelemetry(terminal, 41002, true);
    expect(await SelectQuery.byKey(ParameterDataEntity, ['deviceId', 'collar_41002'])).toHaveLength(values.length);
    expect(commands()).toMatchObject([{ idDevice: 41002, readoutCommand: true, originCode: 'TERMINAL' }]);
  });
});
