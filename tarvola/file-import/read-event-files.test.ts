/*
 * Runs readEventFiles on CSV text and compares the events or the error message. Most inputs come
 * from the application's own export, so writing and reading are checked against each other; others
 * imitate Tessary X files or are damaged at random. The columns come from Angular services, so the
 * items must be set up before each test and columns can only be asked for inside one.
 */
import { TestBed } from '@angular/core/testing';
import * as fc from 'fast-check';
import { beforeEach, describe, expect, test } from 'vitest';
import { EventType } from '#common/records/enumerations/event';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { CollarDto } from '#common/records/items/device';
import { damagedBytes, damagedText } from '#common/testing/damage';
import { expectResultOrClearError, generated } from '#common/testing/generated-cases';
import { positionColumns } from '#web/item-pages/positions/position-columns';
import type { EventColumn } from '#web/items/events/columns/event-column';
import { EventColumnService } from '#web/items/events/columns/event-column.service';
import { StandardEventColumns } from '#web/items/events/columns/standard-event-columns';
import { setUpItems } from '#web/items/testing/item-test-bed';
import { csvHeader, csvLines } from '#web/table/export/csv-text';
import type { DateFormat } from './adjust-events';
import { readEventFiles } from './read-event-files';

/**
 * The comma, quotes and line break in the name force the export to quote the cell, and so test the
 * splitter as well.
 */
const collar: CollarDto = {
  id: 5,
  name: 'Hind, "old"\nsecond line',
  deviceTypeActivityChannelOrientations: { x: 'CHANNEL_2', y: 'CHANNEL_3', z: 'CHANNEL_1' },
};

function columnsOf(target: EventType): EventColumn[] {
  return target === 'Position'
    ? positionColumns(TestBed.inject(StandardEventColumns), true)
    : TestBed.inject(EventColumnService).eventColumns[target];
}

/**
 * The capital extension shows that the kind of a file is recognised whatever its case.
 */
function read(target: EventType, content: BlobPart | File, format?: DateFormat) {
  const file = content instanceof File ? content : new File([content], 'a.CSV');
  return readEventFiles([file], {
    target,
    columns: columnsOf(target),
    kinds: ['CSV'],
    collars: [collar],
    // An undefined format stands for a user who cancels the question.
    askDateFormat: async () => format,
  });
}

const event = {
  idDevice: 5,
  acquisitionTime: '2024-06-05T10:20:30Z',
  scts: '2024-06-05T11:00:00Z',
  originCode: 'GSM_SMS',
} as const;
const header = 'Collar ID,Acq. Time [UTC],Origin,SCTS [UTC],Type';
/**
 * Tests alter this row with replace, which changes the first match only: replacing 5 hits the
 * collar ID, not the dates.
 */
const row = '5,2024-06-05 10:20:30,GSM-SMS,2024-06-05 11:00:00,Lateral';

beforeEach(() => {
  setUpItems({ collar: [collar] });
});

/**
 * Includes values that a careless check would drop or bend: a heart rate of 0, false, negative
 * numbers, and a log value above the signed 32-bit range.
 */
const fieldsByType: [EventType, Partial<AnyEventDto>][] = [
  ['Activity', { activity1: 1, activity2: 2, activity3: 3, temperature: -1.5 }],
  ['CollarLog', { logType: 'SYSTEM_LOG', value: 0xfa00_0001 }],
  ['Mortality', { status: 'LOW_ACTIVITY' }],
  ['MortalityImplant', { idSensor: 7, heartRate: 0, temperature: 38.25, extendedMessageType: 'NO_CONTACT' }],
  ['Proximity', { idSensor: 7, alive: false, rssi: -80 }],
  ['Separation', { idSensor: 7, alive: true, received: false, extendedMessageType: 'STATUS' }],
  ['VaginalImplant', { idSensor: 7, activityLevel: 9, temperature: 37, expelled: true }],
  [
    'Position',
    {
      ecefX: 1,
      ecefY: -2,
      ecefZ: 3,
      dop: 1.4,
      fixType: 'TWO_D_FIX',
      activity: 4,
      temperature: 5,
      mainVoltage: 3.5,
      backupVoltage: 3,
      ch12SatCnr: 40,
    },
  ],
  // Nothing measured stays nothing measured.
  ['Position', {}],
  ['Activity', {}],
  ['Separation', {}],
];

const exported = (...[rows, columns, separator]: Parameters<typeof csvLines<AnyEventDto>>) =>
  csvHeader(columns, separator) + csvLines(rows, columns, separator);

test.each(fieldsByType)('an export of all %s columns reads back, quoted cells and all', async (target, fields) => {
  const events = [{ ...event, ...fields }];
  // Reversed, the collar's name stands before the imported cells.
  const csv = exported(events, columnsOf(target).toReversed(), ',');
  // toEqual ignores fields that are undefined, so an event may leave out what was not measured.
  expect(await read(target, csv)).toEqual(events);
});

test('proximity events read back from an export of the columns shown at first, which lack the RSSI', async () => {
  // A hidden column is missing from such an export, so reading must not require it.
  const shown = columnsOf('Proximity').filter((column) => !column.hide);
  const events = [{ ...event, idSensor: 7, alive: false }];
  expect(await read('Proximity', exported(events, shown, ','))).toEqual(events);
});

test('a file with any damage is read or refused', generated, () => {
  const exports = fieldsByType.map(([target, fields]): [EventType, string] => {
    const events = Array.from({ length: 4 }, () => ({ ...event, ...fields }));
    return [target, exported(events, columnsOf(target), ';')];
  });
  // The three days are written in different ways. The first fits both day and month order, which
  // is why the test answers the format question below.
  const foreign = [
    'No,CollarID,UTC_Date,UTC_Time,SCTS_Date,SCTS_Time,Origin,ECEF_X [m],ECEF_Y [m],ECEF_Z [m],DOP,FixType,Mort. Status,Temp [°C],Main [V],Beacon [V],Sat,C/N',
    ...['05/06/2024', '13.06.2024', '5-Jun-24'].map(
      (day) => `1,5,${day},1:20:30 PM,2024-06-20,11:00:00,Collar,1,2,3,1.4,GPS-3D,normal,17,3.6,3,9,38`,
    ),
  ].join('\r\n');
  const files = [...exports, ['Position', foreign] as const].map(([target, csv]) => {
    // Damage to the text keeps it valid UTF-8, while damage to the bytes can break a letter apart.
    const content = fc.oneof(damagedText(fc.constant(csv)), damagedBytes(fc.constant(new TextEncoder().encode(csv))));
    return fc.record({ target: fc.constant(target), content });
  });
  // Either outcome passes for a damaged file: events that meet the checks below, or an error that
  // is clear to the user.
  return expectResultOrClearError(fc.oneof(...files), async ({ target, content }) => {
    for (const event of await read(target, content, 'DD/MM/YYYY')) {
      expect(Date.parse(event.acquisitionTime ?? '')).not.toBeNaN();
      // Numbers have to be finite, so NaN from a misread cell is caught, and so are null and
      // objects.
      const isStorable = (value: unknown) =>
        ['string', 'boolean', 'undefined'].includes(typeof value) || Number.isFinite(value);
      expect(Object.entries(event).filter(([, value]) => !isStorable(value))).toEqual([]);
    }
  });
});

test('a file of many pieces loses no row, whatever its line ends, mark and blank rows', async () => {
  // A row with its line end takes 68 bytes, about 1.36 MB in all, so linesOf needs three pieces of
  // 512 KiB. Borders between them can fall inside a row, a quoted cell or a two-byte letter.
  const rows = Array.from({ length: 20_000 }, () => `${row},"é\r\nü"`);
  // Mixes a byte order mark, a row of empty cells, a lone carriage return, CRLF and plain line
  // feeds; none of these may add or cost an event.
  const events = await read('Mortality', `\ufeff${header},Note\r\n,,,\r${rows.join('\r\n')}\n\n`);
  expect(events).toHaveLength(rows.length);
  // The rows are all alike, so one that was cut or joined wrongly would show up as a second
  // distinct text.
  expect(new Set(events.map((entry) => JSON.stringify(entry))).size).toBe(1);
});

// Row numbers have to match a spreadsheet's. In the long case the header is row 1, a blank line
// row 2 and the 20,000 good rows 3 to 20002, so the bad one is 20003, although each good row spans
// two lines. The case with a zero byte after each letter imitates UTF-16, which the header check
// recognises by those zeros.
test.each<[string, BlobPart | File, EventType?]>([
  ['No rows found in file: a.CSV', ''],
  ['No rows found in file: a.CSV', 'a\n\n'],
  ['No separator found in file a.CSV', 'a,b;c\n1'],
  ['Did not find required column Type in a.CSV', `${header.replace('Type', 'Kind')}\n${row}`],
  ['Did not find required column UTC_Time in a.CSV', 'No;CollarID;UTC_Date\n1;5;05.06.2024'],
  [
    'parsing error for Device ID: x needs to be a integer (row 3 of a.CSV)',
    `${header}\n${row}\n${row.replace('5', 'x')}`,
  ],
  ['parsing error for Device ID: must not be empty (row 2 of a.CSV)', `${header}\n${row.replace('5', '')}`],
  [
    'parsing error for Origin: must not be empty (row 20003 of a.CSV)',
    `${header},Note\r\n\r\n${`${row},"é\r\nü"\r\n`.repeat(20_000)}${row.replace('GSM-SMS', '')}`,
  ],
  ['parsing error for Collar ID: 9007199254740992 is out of range', `${header}\n${row.replace('5', `${2 ** 53}`)}`],
  [
    '3000000000 needs to be a whole number between',
    'Device ID,Acq. Time [UTC],SCTS [UTC],Origin,X,Y,Z,Temp [°C]\n5,2024-06-05 10:20:30,2024-06-05 10:20:30,Collar,3000000000,2,3,',
    'Activity',
  ],
  ['virtual fence events come from Tarvola Web only', `${header}\n${row}`, 'VirtualFence'],
  ['a.CSV breaks off within row 3. Copy or export it again.', `${header},Note\n${row},\n${row}`],
  ['A quoted cell is never closed', `${header}\n"${row}\n${row}`],
  [
    'a.CSV is not UTF-8 encoded',
    Uint8Array.from([...`${header}\n${row}`].flatMap((letter) => [letter.charCodeAt(0), 0])),
  ],
  ['a.kpf is not a supported CSV file.', new File(['x'], 'a.kpf')],
  [
    'Need Data Manager access to collar 6',
    'Device ID,Acq. Time [UTC],SCTS [UTC],Origin,X,Y,Z,Temp [°C]\n6,2024-06-05 10:20:30,2024-06-05 10:20:30,Collar,1,2,3,',
    'Activity',
  ],
])('refuses with "%s"', async (message, content, target = 'Mortality') => {
  // A string given to toThrow only has to occur in the message, so the cases can list just the
  // telling part.
  await expect(read(target, content)).rejects.toThrow(message);
});

describe('Tessary X', () => {
  const separations = (...days: string[]) =>
    [
      'No.\tCollarID\tUTC_Date\tUTC_Time\tOrigin\tSCTS_Date\tSCTS_Time\tTransmitter ID\tAlive\tReceived\tDescription',
      ...days.map((day) => `1\t5\t${day}\t1:00:00 PM\tGSM\t2024-06-20\t00:00:00\t7\tNO\tYES\tAlarm Message`),
    ].join('\n');

  // In the first two cases a second date settles the order without a question: 13/06 can only be
  // day first, so 05/06 is 5 June, and 05/13 can only be month first, so it is 6 May. A single
  // 05/06 needs the user's answer.
  test.each<[string[], DateFormat | undefined, string]>([
    [['05/06/2024', '13/06/2024'], undefined, '2024-06-05'],
    [['05/06/2024', '05/13/2024'], undefined, '2024-05-06'],
    [['05/06/2024'], 'MM/DD/YYYY', '2024-05-06'],
    [['05/06/2024'], 'DD/MM/YYYY', '2024-06-05'],
  ])('reads %j, asked %s', async (days, format, day) => {
    const [first] = await read('Separation', separations(...days), format);
    // Also covers the clock with AM and PM, where 1:00:00 PM is 13:00, and the description that
    // becomes a message type.
    expect(first).toMatchObject({ acquisitionTime: `${day}T13:00:00Z`, extendedMessageType: 'MORTALITY' });
  });

  // A system log value is four hexadecimal bytes joined by dots and becomes one number; for other
  // log types the value is decimal and the type stays as written.
  test.each([
    { cells: 'System Log;0A.1B.2C.3D', log: { logType: 'SYSTEM_LOG', value: 0x0a1b_2c3d } },
    { cells: 'Startup;12345', log: { logType: 'Startup', value: 12_345 } },
  ])('reads the collar log "$cells"', async ({ cells, log }) => {
    const text = `No;CollarID;UTC_Date;UTC_Time;SCTS_Date;SCTS_Time;Origin;Log Type;Value
1;5;2024-06-05;10:20:30;2024-06-05;11:00:00;GSM;${cells}`;
    // The shared event fits here because GSM is read as GSM_SMS and the separate date and time
    // cells are joined.
    expect(await read('CollarLog', text)).toEqual([{ ...event, ...log }]);
  });

  test('refuses dates that stay unclear', async () => {
    await expect(read('Separation', separations('05/06/2024'))).rejects.toThrow('No date format selected');
    // No single order fits both dates, as 13 would have to be a day in one and a month in the
    // other, so this is refused without relying on an answer.
    await expect(read('Separation', separations('13/06/2024', '06/13/2024'))).rejects.toThrow('Mixed format');
  });

  test('numbers the channels, takes its degree sign, and keeps the position that has a fix', async () => {
    // Numbers have decimal commas, which works because the separator is a semicolon. The second
    // channel has a signal but N/A for its satellite.
    const position = (fix: string) =>
      `1;5;2024-06-05;10:20:30;2024-06-05;11:00:00;Collar;1;2;3;1,4;${fix};normal;17;3,6;3;9;38;N/A;41`;
    const text = [
      'No;CollarID;UTC_Date;UTC_Time;SCTS_Date;SCTS_Time;Origin;ECEF_X [m];ECEF_Y [m];ECEF_Z [m];DOP;FixType;Mort. Status;Temp [°C];Main [V];Beacon [V];Sat;C/N;Sat;C/N',
      ...['No Fix', 'GPS-3D', 'No Fix'].map(position),
    ].join('\r\n');
    // Writes one byte per letter. The degree sign becomes a lone byte that is not valid UTF-8, so
    // the temperature column is found only if its header is repaired.
    const latin1 = Uint8Array.from(text, (letter) => letter.charCodeAt(0));
    // The three rows share a collar and a time, and the one with a fix lies between two without.
    // An array in toMatchObject must have the same length, so this also proves that the others are
    // dropped.
    expect(await read('Position', latin1)).toMatchObject([
      { fixType: 'THREE_D_FIX_NOT_VALIDATED', dop: 1.4, temperature: 17, ch01SatId: 9, ch02SatCnr: 41 },
    ]);
  });
});
