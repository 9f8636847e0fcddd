/*
 * Exercises the service from single bytes up to a whole comparison run. Sample files and text
 * lines are parsed, event lists are matched directly, and the run reads real files from a
 * temporary folder. Cloud data comes from mocked request functions, and the share list from the
 * local server that `useShareServer` starts. `event` and `at` build the records that both sides of
 * a comparison use.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { describe, expect, test, vi } from 'vitest';
import type { AnyEventDto } from '#common/records/events/any-event';
import { Platform } from '#desktop/platform/platform';
import { answer } from '#desktop/sync/testing/recording-server';
import { adminSettings } from './admin-settings';
import { CLOUD_PAGE_SIZE, CloudPages, type RequestCloudData } from './comparison/cloud-pages';
import { TessaryFileService as service } from './tessary-file.service';
import { adf3Record, binaryFile, kpfRecord } from './testing/sample-files';
import { useShareServer } from './testing/use-share-server';

const { server, home } = await useShareServer();
/**
 * The hour is inserted without padding, so it needs two digits to give a valid time.
 */
const at = (hour: number) => `2024-03-05T${hour}:00:00.000Z`;
const event = (hour: number, fields?: Partial<AnyEventDto>): AnyEventDto => ({
  idDevice: 5,
  acquisitionTime: at(hour),
  ...fields,
});

describe('reading', () => {
  test('positions: a trailing part counts, every channel counts, and the years without devices are invalid', () => {
    // The second record has 40 bytes where the first has 85, and must still be read as a position.
    const file = binaryFile(2, kpfRecord('2005-06-01', 85), kpfRecord('2015-06-01', 40));
    expect(service.parseKpf(file, 7)).toMatchObject([
      { idDevice: 7, isValid: false, satCount: 11 },
      { isValid: true, isSynced: false },
    ]);
    // Each of these gives an empty list rather than an error: only 22 bytes after the 78-byte
    // header, a header that has lost its first 8 bytes, and a file of type 2 handed to the ADF3
    // parser.
    expect([
      service.parseKpf(file.subarray(0, 100)),
      service.parseKpf(file.subarray(8)),
      service.parseAdf3(file),
    ]).toEqual([[], [], []]);
  });

  test.each([
    { mode: 3, parameter: 0, seconds: 64 },
    { mode: 0, parameter: 2, seconds: 152 },
    { mode: 2, parameter: 1, seconds: 300 },
    { mode: 5, parameter: 10, seconds: 80 },
  ])('activities of mode $mode and parameter $parameter lie $seconds s apart', ({ mode, parameter, seconds }) => {
    const file = binaryFile(7, Uint8Array.of(0, 0, 1, 8, 9, 100));
    // Bytes 27 and 28 of the header set the spacing. With mode 3 and parameter 0 the record must
    // lie 64 seconds after the start of 2000, at 00:01:04.
    file.set([mode, parameter], 27);
    const acquisitionTime = new Date(Date.UTC(2000, 0, 1, 0, 0, seconds)).toISOString();
    expect(service.parseAdf(file)).toMatchObject([{ acquisitionTime, activity1: 8, activity3: 0, temperature: -3 }]);
  });

  // All the date spellings in these lines mean 5 March 2024. A collar number of 0 gives way to the
  // id passed to the parser. A CSQ line whose second time is unreadable becomes a SYSTEM_LOG, and
  // a mortality line that says "No Mortality" yields no record.
  test.each([
    [service.parseDebugLog, '1 5 05.03.24 10:00:00 80 07 FF 10', { logType: 'SYSTEM_LOG', value: 0x8007ff10 }],
    [
      service.parseCsq,
      '1 5 3/5/2024 10:00:00 x 2024/3/5 11:00:00 19',
      { logType: 'TRANSMISSION_LOG', value: 19, scts: at(11) },
    ],
    [service.parseCsq, '1 0 2024-03-05 10:00:00 x 1.1.24 never 20', { logType: 'SYSTEM_LOG', value: 20 }],
    [service.parsePrx, '1 5 5.3.2024 10:00:00 a b c d e 9 -70 N/A', { idSensor: 9, rssi: -70, alive: false }],
    [service.parseSep, '1 5 5.3.2024 10:00:00 a b c d e 9 TRUE N/A', { idSensor: 9, received: true }],
    [service.parseMor, '1 5 5.3.2024 10:00:00\n2 5 5.3.2024 11:00:00 No Mortality', { status: 'MORTALITY' }],
  ])('the export line %#', (parse, line, fields) => {
    // The heading, the dashes, the row without a date and the row whose date lacks a year must all
    // be skipped, leaving one record.
    const text = `\ufeffNo Collar Date\r\n-----\r\n${line}\r\n2 5\r\n3 5 5.3 10:00:00`;
    const expected = [{ ...event(10), originCode: 'COLLAR', isSynced: false, ...fields }];
    // The byte order mark at the start of the text is encoded along with it, so both encodings are
    // tried with their mark.
    for (const encoding of ['utf8', 'utf16le'] as const)
      expect(parse(Buffer.from(text, encoding), 5)).toEqual(expected);
  });
});

describe('matching', () => {
  test('positions have tolerances, and of two at one time the closer one is reported', () => {
    // At 10 o'clock an altitude 5 apart still matches, while at 11 o'clock 6 apart is a mismatch.
    // The second file record at 11 has no values to compare, so it is the one reported as the
    // duplicate.
    const cloud = [event(10, { altitude: 105, mainVoltage: 3.4, satCount: 14 }), event(11, { altitude: 106, dop: 1 })];
    const file = [
      event(10, { altitude: 100, mainVoltage: 3.3, satCount: 11 }),
      event(11, { altitude: 100, dop: 1 }),
      event(11),
    ];
    expect(service.comparePositions(file, cloud)).toMatchObject({
      matchedCount: 1,
      duplicateInFile: [file[2]],
      propertyMismatches: [{ differences: ['Altitude(100!=106)'] }],
    });
  });

  test('a later mortality in the cloud serves one of the file only', async () => {
    // The file's record at 10 takes the only cloud record, at 12, which leaves the one at 11
    // missing.
    const result = await service.compareMortalities([event(10), event(11)], [event(12)]);
    expect(result).toMatchObject({ matchedCount: 1, missingInDatabase: [event(11)] });
  });

  test('logs match as signed bytes, and otherwise pair with an unclaimed one', async () => {
    const logs = (logType: AnyEventDto['logType'], first: number) =>
      [first, 5].map((value) => event(10, { logType, value }));
    // As a signed byte 251 is 251 - 256 = -5, so the two values are equal. Of the two pairs one
    // counts as matched, and the other is reported for its log type.
    expect(await service.compareCollarLogs(logs('TRANSMISSION_LOG', -5), logs('SYSTEM_LOG', 251))).toMatchObject({
      matchedCount: 1,
      propertyMismatches: [{ differences: ['Log Type(TRANSMISSION_LOG!=SYSTEM_LOG)'] }],
    });
  });

  test('a file without a valid record does not match', async () => {
    // Sensor id 0 makes the only file record invalid. Although the cloud list is empty too, a
    // comparison without a valid record must not pass.
    expect(await service.compareSeparation([event(10, { idSensor: 0 })], [])).toMatchObject({
      invalidInFileCount: 1,
      isMatch: false,
    });
  });
});

describe('a run', () => {
  test('reports on every file of the latest download', async () => {
    const share = join(home.folder, 'share');
    mkdirSync(join(share, 'Backup'), { recursive: true });
    // The first folder does not exist, so the search has to go on to the second.
    adminSettings.dataFolders.production = [join(home.folder, 'absent'), share];
    const positions = binaryFile(1, ...[10, 10, 11, 12].map((hour) => kpfRecord(at(hour))));
    // The last 4 of 25 sectors are filled with 0xff, which leaves 21. The size expected below is
    // 20 * 512 = 10,240 bytes, or 10.0 KB, so one of these is not payload.
    const motion = Buffer.alloc(512 * 25).fill(255, 512 * 21);
    motion.write('ORBETH RECORDER');
    // The older KPF file has no records, so a wrong choice between the two would show in the
    // totals. The copied CSQ file and the empty ADF3 file must not add a report, and the files in
    // the subfolder must be found.
    const files = {
      'ACC_Collar12_20240120000000.bin': motion,
      'Backup/Collar12.adf3': binaryFile(9, adf3Record(at(10)), adf3Record('2050-01-01')),
      'Backup/Collar5.adf3': '',
      'CSQ_Collar5.txt': Buffer.from('1 5 05.03.24 10:00:00 x x x 25', 'utf16le'),
      'CSQ_Collar5_copy.txt': Buffer.from('1 5 05.03.24 10:00:00 x x x 25', 'utf16le'),
      'Collar5_20240110000000.kpf': binaryFile(1),
      'Collar5_20240120000000.kpf': positions,
      'DEBUG_Collar5.txt': '1 5 05.03.24 10:00:00 01 02 00 00',
      'MOR_Collar5.txt': '1 5 05.03.24 10:00:00',
    };
    for (const [name, content] of Object.entries(files)) writeFileSync(join(share, name), content);
    // The second position repeats the time of the first and is left out here. The cloud then has
    // 10 o'clock unchanged and 11 o'clock with another temperature, which gives one match, one
    // duplicate, one mismatch and, for 12 o'clock, one missing.
    const [first, , second] = service.parseKpf(positions);
    // The CSQ value 25 and the debug value 0x01020000 come in one list, yet each report must count
    // just its own as the database total.
    const cloud: Record<string, AnyEventDto[]> = {
      GPSPositions: [first, { ...second, temperature: 4 }],
      Activities: [event(10, { activity1: 1, activity2: 2, activity3: 3, temperature: -5 })],
      CollarLogEvents: [25, 0x01020000].map((value) => event(10, { logType: 'SYSTEM_LOG', value })),
    };
    // The part of the operation after the first dot selects the list. Mortalities have none, so
    // their request is rejected, and the run must report that error and carry on.
    const request = vi.fn<RequestCloudData>(
      async (operation) => cloud[operation.split('.')[1]] ?? Promise.reject('refused'),
    );
    const name = 'ACC_Collar12.bin';
    // The list at `/files` gives 20 sectors, and the answer to other requests gives 18 in its
    // description, so the cloud file falls 2 sectors short.
    server.respond = (response, received) =>
      answer(
        received.url === '/files'
          ? [{ name, collarId: 12, dataType: 'ACC', numberOfSectors: 20 }]
          : [{ name: `${name}.zst`, description: '{"numberOfSectors":18}' }],
      )(response, received);

    const progress: number[] = [];
    // Device 5 is requested twice and must be reported once, in its first place.
    const result = await service.runFullCloudComparison([5, 1, 12, 5], request, undefined, (percent) =>
      progress.push(percent),
    );
    // The sizes are 20 * 512 = 10,240 bytes for the file and the server, 18 * 512 = 9,216 for the
    // cloud, and 1,024 for the difference.
    const status = ['Cloud ACC file is smaller than server file', '10.0 KB', '10.0 KB', '9.0 KB', '1.0 KB'];
    expect(result).toMatchObject({
      overallPassed: false,
      devices: [
        {
          deviceId: 5,
          dataTypes: [
            { fileName: 'CSQ_Collar5.txt', passed: true, totalInDatabase: 1 },
            {
              dataType: 'POS',
              totalInFile: 4,
              matchedCount: 1,
              duplicateInFileCount: 1,
              propertyMismatchCount: 1,
              missingInDatabaseCount: 1,
            },
            { fileName: 'DEBUG_Collar5.txt', passed: true, totalInDatabase: 1 },
            { dataType: 'MOR', passed: false, missingInDatabaseCount: 1, error: 'refused' },
          ],
        },
        { deviceId: 1, dataTypes: [{ dataType: 'NONE' }] },
        {
          deviceId: 12,
          dataTypes: [
            { dataType: 'ACC', matchedCount: 9216, missingRecords: status.map((value) => ({ value })) },
            { dataType: 'ACT', passed: true, matchedCount: 1, invalidInFileCount: 1 },
          ],
        },
      ],
    });
    // Six comparisons move the progress by a sixth each. They need four cloud requests, because
    // both log files use the same log events and the motion file is checked through the share
    // server.
    expect([request.mock.calls.length, progress]).toEqual([4, [0, 17, 33, 50, 67, 83, 100]]);
  });

  test('pages are fetched four at a time, up to the first short one', async () => {
    // Page 2 is the first short one. Pages 3 and 4 are requested as well, but their records are
    // dropped: 25,000 + 25,000 + 10 = 50,010.
    const lengths = [CLOUD_PAGE_SIZE, CLOUD_PAGE_SIZE, 10, 7, 7];
    const request = vi.fn<RequestCloudData>(async (_, { page }) => Array(lengths[page]).fill(event(10)));
    expect((await new CloudPages(5, request).fetchCloudData('any')).length).toBe(50_010);
    expect(request).toHaveBeenCalledTimes(5);
  });

  test('signs in to the share with both forms of the name, and never tells the password', async () => {
    const run = vi.spyOn(Platform.commands, 'run').mockRejectedValue(new Error('net use a&b failed'));
    const access = service.resolveShareAccess(['//server/data/Collars'], { username: 'kim', password: 'a&b' });
    // Comparing errors includes their message, so the text of the failed command, which holds the
    // password, would not pass here.
    await expect(access).rejects.toEqual(new Error('UNAUTHORIZED'));
    // The share is the first two parts of the path, without the folder below. The name is tried
    // with its domain first, then alone.
    expect(run.mock.calls.map(([, args]) => args)).toEqual(
      ['QUILLMARK\\kim', 'kim'].map((user) => ['use', '\\\\server\\data', 'a&b', `/user:${user}`, '/persistent:no']),
    );
  });
});
