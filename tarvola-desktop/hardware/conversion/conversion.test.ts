/*
 * Checks with literal values how driver failures, call states, progress and telemetry are turned
 * into what the application shows. The telemetry cases build decoded entries by hand and pass them
 * straight to the parser, so neither the catalogue nor a device takes part. The failure cases go
 * through the whole path of a driver call up to the rejected text.
 */
import { expect, test } from 'vitest';
import { ParameterEntity } from '#desktop/database/entities/parameters/parameter.entity';
import type { DriverError } from '#desktop/hardwareInterop/contract/driver-result';
import { ConvertHardware, type DecodedTelemetry, type RfCallState } from './convert.hardware';
import { ParseHardware } from './parse.hardware';
import { RevertHardware } from './revert.hardware';

/**
 * Holds just the fields that the lookups compare and the amounts use. The entry counts as the
 * factory's unless a test adds `isUserData`.
 */
function entry(subsystem: number, identifier: number, data: string, unit?: string): DecodedTelemetry {
  const parameter = Object.assign(ParameterEntity.fromId('id'), {
    identifier,
    unit,
    subsystem: { identifier: subsystem },
  });
  return { parameter, data };
}

// The first two rows both hold "already in use": a kind of Canceled is judged before any text, and
// among the texts the order of the table decides, not the position in the message.
test.each<[DriverError, string]>([
  [{ kind: 'Canceled', message: 'already in use' }, 'cancel'],
  [{ message: 'Bootloader missing, port already in use' }, 'already in use'],
  [{ message: '7 is not present on any Bluetooth stick' }, 'bluetooth device not found on bluetooth stick'],
  [{ message: 'Unexpected Data length' }, 'lost connection to the device'],
  [{ message: 'E17', userMessage: 'Too many rules' }, 'Device error: Too many rules'],
  [{ message: '' }, 'Device error: Unknown Error'],
])('the driver failure %j reads "%s"', async (error, text) => {
  const call = { ...RevertHardware.call(async () => 0), call: async () => ({ failed: true as const, error }) };
  await expect(ConvertHardware.result(call, String)).rejects.toBe(text);
});

// Each status is judged with the state before it. "Busy" is not a known status and keeps
// "connected", which is why the next "MagnetRequired" reads as "continuing" and not as
// "connecting".
test('a radio call goes through a loss of the link and back', () => {
  let state: RfCallState | undefined;
  const statuses = ['MagnetRequired', 'MagnetReapply', 'Connected', 'Busy', 'MagnetRequired', 'Connected'];
  const states = statuses.map((status) => (state = ConvertHardware.rfStatus(status, state)));
  expect(states).toEqual(['connecting', 'retry', 'connected', 'connected', 'continuing', 'continued']);
});

test('a resumed motion download counts the stored blocks as done', () => {
  // This download is half done, which is 5 of its 10 blocks; with the 30 stored before, 35 of 40
  // blocks make 87.5 percent.
  const progress = ConvertHardware.motionProgress({ start: 0, current: 5, end: 10 }, 30, 10);
  expect(progress).toEqual({ percent: 87.5, relativePercent: 50 });
});

// One page is 512 bytes and two sectors are 1024. Their sum of 1536 rounds to 2 kB, though the two
// parts read 512 byte and 1 kB. The user's entry of 1 fix comes first in the list and is still
// passed over.
test("amounts are the factory's, in decimal units, with the logs summed up", () => {
  const amounts = ParseHardware.availableData([
    { ...entry(2, 3, '1', 'fixes'), isUserData: true },
    entry(2, 3, '40', 'fixes'),
    entry(1, 53, '2', 'sectors'),
    entry(7, 3, '1', 'page'),
    entry(6, 21, '1500000', 'byte'),
  ]);
  expect(amounts.map(({ type, amount, unit, rawAmount }) => [type, amount, unit, rawAmount])).toEqual([
    ['ACCELERATION', 2, 'MB', 1_500_000],
    ['POSITION', 40, 'fixes', undefined],
    ['IRIDIUM_CSQ', 512, 'byte', 512],
    ['DEBUG_LOGS', 1, 'kB', 1024],
    ['COLLAR_LOGS', 2, 'kB', undefined],
  ]);
});

test("the user's values win, and only a boot loader may lack a firmware version", () => {
  const identity = [entry(1, 4, '12'), entry(1, 3, '1.7.9.2'), entry(1, 7, '8000,1.0.4')];
  expect(ParseHardware.connectionParameter(identity, true)._pcbType).toMatchObject({ major: 9, minor: 2 });
  expect(() => ParseHardware.connectionParameter(identity, false)).toThrow('no firmware version');

  // The user's 129 beats the factory's 0 and counts as on, while 5 is no known fence mode and
  // leaves that field undefined.
  const modes = [entry(10, 5, '0'), { ...entry(10, 5, '129'), isUserData: true }, entry(11, 1, '5')];
  const state = [entry(1, 8, '8462,2.10.3'), entry(1, 5, '0'), entry(1, 19, '0')];
  expect(ParseHardware.connectionParameter([...identity, ...modes, ...state], false)).toMatchObject({
    _firmwareVersion: { major: 2, minor: 10, release: 3 },
    deviceTime: undefined,
    deviceState: 'Inactive',
    isProximityModeOn: true,
    isVirtualFenceModeOn: undefined,
  });
});
