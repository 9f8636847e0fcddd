/*
 * Checks the frame codec together with the service that uses it, byte by byte against a mocked
 * adapter. Answers are queued as hex text, and the frames sent are recorded for comparison. The
 * last test calls the schedule parser directly.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { NativeBleServiceHardware } from '../facade/native-ble-service.hardware';
import { NativeBleInterfaceHardware } from '../interface/native-ble-interface.hardware';
import { CommandHardware } from './command.hardware';

const device = { id: 39744, deviceTypeIdentifier: 10 };
const bytes = (text: string) => Buffer.from(text.replaceAll(' ', ''), 'hex');
/**
 * Serves both as the expected request and as the device's answer, since a hello is a bare header
 * in both directions.
 */
const HELLO = 'DC 00 409B0000 0A00 00 0000 00 00 DC';

/** Lets the adapter answer with these bytes, and gives the frames that were sent to it. */
function answerWith(...frames: string[]): Uint8Array[] {
  const sent: Uint8Array[] = [];
  // The frames are joined into one stream from which each read takes the number of bytes it asks
  // for, so a read of the wrong length would spoil the frames after it.
  const answer = [...bytes(frames.join(''))];
  vi.spyOn(NativeBleInterfaceHardware, 'connect').mockResolvedValue({ commType: 'nBLE', vendorID: 10, productID: 1 });
  vi.spyOn(NativeBleInterfaceHardware, 'sendData').mockImplementation(async (_, frame) => sent.push(frame));
  vi.spyOn(NativeBleInterfaceHardware, 'readData').mockImplementation(async (_, count) =>
    Uint8Array.from(answer.splice(0, count)),
  );
  return sent;
}

afterEach(() => vi.restoreAllMocks());

// The value 40 9B is split between two packets, so the payloads must be joined before they are
// parsed. In the user's answer, the record of length 0 is followed by three bytes, too few for
// another record header.
test('telemetry is collected from acknowledged packets', async () => {
  const sent = answerWith(
    HELLO,
    'DC 05 409B0000 0A00 01 0000 00 01 DC 01 04 01 02 40 FFFF',
    'DC 01 409B0000 0A00 01 0000 01 01 00 9B FFFF',
    'DC 07 409B0000 0A00 01 0000 00 00 DC 02 04 00 00 010203 FFFF',
  );
  expect(await NativeBleServiceHardware.readDevice(device)).toEqual({
    factory: [{ subsystem: 1, parameter: 4, value: [0x40, 0x9b], isInvalid: false }],
    user: [{ subsystem: 130, parameter: 4, value: [], isInvalid: true }],
  });
  // The third frame is the acknowledgement: the header of the telemetry request with length 0,
  // asking for packet 1. The user's request differs from the factory one in the payload byte 80
  // and the CRC.
  expect(sent).toEqual(
    [
      HELLO,
      'DC 02 409B0000 0A00 01 0000 00 00 DC 0000 0000',
      'DC 00 409B0000 0A00 01 0000 01 01 DC',
      'DC 02 409B0000 0A00 01 0000 00 00 DC 8000 981B',
    ].map(bytes),
  );
});

test('a damaged header fails the read of a schedule', async () => {
  // The end marker is AB instead of DC, and that byte is what the error message quotes.
  const sent = answerWith(HELLO, 'DC 00 409B0000 0A00 01 0180 00 00 AB');
  await expect(NativeBleServiceHardware.readSchedule(device, 'GPS', true)).rejects.toBe('Read failed (0xab)');
  expect(sent[1]).toEqual(bytes('DC 02 409B0000 0A00 01 0180 00 00 DC 0000 0000'));
});

test.each([
  { type: 'GPS', rule: '01 0000 6E01 A005 0500 3C00 100E01', fixRate: 69136 },
  { type: 'COMMUNICATION', rule: '01 0000 6E01 A005 0500 3C00 100E01' },
  { type: 'VHF', rule: '01 0000 6E01 A005 0500 3C00' },
  { type: 'CAMERA', rule: '01 0000 6E01 03 A005 0500 3C00', skipCount: 3 },
] as const)('two $type rules are told apart', ({ type, rule, fixRate, skipCount }) => {
  const expected = {
    startTime: '2000-01-01T00:00:00.000Z',
    endTime: '2001-01-01T00:00:00.000Z',
    periodLength: 1440,
    skipCount,
    sequences: [{ offset: 5, duration: 60, fixRate }],
  };
  // The same rule is given twice in a row, so a wrong header or sequence size would show in the
  // second one.
  expect(CommandHardware.bleParse.schedule(bytes(rule + rule), type).rules).toEqual([expected, expected]);
});
