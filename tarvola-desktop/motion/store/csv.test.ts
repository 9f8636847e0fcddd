/*
 * Checks CSV export and import against a motion store set up for tests. Export cases store made-up
 * recordings, run `MotionDao.csvExport` into a new folder and compare the names and lines found
 * there. Import cases write a table to disk, send it through the store's import and look at the
 * resulting sessions or the error text. A few cases call the planning, formatting and time
 * functions directly, where exact limits and rounding matter.
 */
import { readdirSync, readFileSync, truncateSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { describe, expect, test, vi } from 'vitest';
import type { MotionCsvExportOptions, MotionSessionDto } from '#common/records/motion/motion-file';
import { FakeWindow } from '#desktop/platform/testing/fake-windows';
import { ProgressWindowService } from '#desktop/support/progress/progress-window.service';
import { erased, type Run } from '#stand-ins/motion/recording';
import { getCalls } from './csv-export/export-plan';
import { SampleRows } from './csv-export/sample-rows';
import { CsvImportMotionHardware } from './csv-import/csv-import-motion.hardware';
import { CsvTimeParser, detectSampleRate, detectSlashMonthFirst } from './csv-import/csv-time';
import { MotionFileUtil } from './files/motion-file.util';
import { MotionDao } from './motion.dao';
import { allSamples, failure, SUCCESS, useMotionStore } from './testing/use-motion-store';

const { home, windows, store, importFiles, newFolder } = useMotionStore();
const NAME = 'ACC_Collar1.bin';
/** At 25 Hz from a whole second, so that a sample lies exactly on midnight. */
const overMidnight = { start: '2024-01-31T23:55:00Z', sectors: 100, sensorRange: 8 };

/**
 * Answers the files' lines along with the result, so that a failed export can be checked for what
 * it left behind.
 */
async function exportCsv(sessions: MotionSessionDto[], options: Partial<MotionCsvExportOptions> = {}) {
  const target = (home.provider.choices.dir = newFolder());
  const result = await MotionDao.csvExport({ sessions, separator: ';', split: 'daily', ...options });
  // The export makes a folder of its own inside the chosen one. When it made none, the empty
  // chosen folder is listed instead, and `names` is empty.
  const folder = join(target, readdirSync(target)[0] ?? '');
  const names = readdirSync(folder);
  // Files end in a line break, so the last piece of the split is empty and is dropped.
  const lines = names.map((name) => readFileSync(join(folder, name), 'utf8').split('\n').slice(0, -1));
  return { result, names, lines };
}

function importCsv(name: string, lines: string[]) {
  const path = join(newFolder(), name);
  writeFileSync(path, lines.join('\r\n'));
  return importFiles(path);
}

describe('export', () => {
  test('daily files hold every sample once, of bursts and of a recording that was read twice as well', async () => {
    // The same recording read earlier: its 60 sectors repeat the first 60 of the 100 below, and
    // their samples must not be written twice.
    const shorter = await store('ACC_Collar1_20240201000000.bin', { runs: [{ ...overMidnight, sectors: 60 }] });
    const sessions = await store(NAME, { runs: [overMidnight, { sectors: 5, pause: 600_000, sensorRange: 8 }] });
    const all = [...shorter, ...sessions];
    const { names, lines } = await exportCsv(all, { withTemperature: true });
    expect(names).toEqual(['2024-01-31.csv', '2024-02-01.csv']);
    expect(lines[1].slice(0, 3)).toEqual([
      'Collar: 1;Sensor range: +/-8g',
      'Date ISO String;ACC X [g];ACC Y [g];ACC Z [g];Temperature [°C]',
      expect.stringMatching(/^2024-02-01T00:00:00\.0\d\dZ(;-?\d\.\d{4}){3};20$/),
    ]);
    const written = lines.flatMap((file) => file.slice(2)).map((line) => Date.parse(line.slice(0, 24)));
    const start = Date.parse(overMidnight.start);
    // 105 sectors of 166 samples make 17,430 rows, 40 ms apart. The last five sectors are the
    // burst, which starts 600 s later.
    const recorded = Array.from({ length: 105 * 166 }, (_, i) => start + i * 40 + (i < 100 * 166 ? 0 : 600_000));
    expect(written).toHaveLength(recorded.length);
    expect(written.filter((time, i) => Math.abs(time - recorded[i]) > 1)).toEqual([]);
    // So does a range whose last day is the recording's.
    const { endDate } = sessions[1];
    expect((await exportCsv(all, { withTemperature: true, endDate })).lines).toEqual(lines);
  });

  // At 25 Hz, 1500 samples fill the minute before midnight. The one exactly on midnight still goes
  // to the old day, which makes 1501 and leaves 159 of the 1660. Started ten seconds earlier, the
  // recording ends before midnight.
  test.each([
    { start: '2024-01-31T23:59:00Z', rows: [1501, 159] },
    { start: '2024-01-31T23:58:50Z', rows: [1660] },
  ])("a recording of 66 s from $start leaves each day's samples in a file of its own", async ({ start, rows }) => {
    const sessions = await store(NAME, { runs: [{ start, sectors: 10 }] });
    const rowCounts = async (startDate?: string) =>
      (await exportCsv(sessions, { startDate })).lines.map(({ length }) => length - 2);
    expect(await rowCounts()).toEqual(rows);
    expect(await rowCounts('2024-02-01T00:00:00.000Z')).toEqual(rows.slice(1));
    // Temperature has one row per sector, at the sector's start. The tenth begins after 9 * 6.64 =
    // 59.76 s, still before midnight, so even the first case has one file.
    expect((await exportCsv(sessions, { doOnlyTemperature: true })).names).toEqual(['2024-01-31.csv']);
  });

  test('a day without samples gets no file, but a recording that cannot be read ends the export', async () => {
    const start = '2024-01-31T23:58:50Z';
    // A sector whose samples read as free slots. It follows the first run directly and reaches
    // into 1 February, yet gives that day no rows.
    const begun: Run = { sectors: 1, signal: () => [-1 / 32, -1 / 32, -1 / 32] };
    const runs = [{ start, sectors: 10 }, begun, { start: '2024-02-03T12:00:00Z', sectors: 10 }];
    const sessions = await store(NAME, { runs });
    const names = ['2024-01-31.csv', '2024-02-03.csv'];
    expect(await exportCsv(sessions)).toMatchObject({ result: SUCCESS, names });
    // An export that writes no file at all is a failure, unlike a single empty day among others.
    const nothing = await exportCsv([sessions[0]], { startDate: '2024-02-01T00:00:00.000Z' });
    expect(nothing).toMatchObject({ result: failure('not found'), names: [] });
    // Keeps the first eleven sectors and cuts off the run of 3 February, so its session points at
    // data that is gone.
    truncateSync(sessions[0].binFilePath, 11 * 512);
    for (const doOnlyTemperature of [false, true]) {
      expect((await exportCsv(sessions, { doOnlyTemperature })).result).toEqual(failure('not found'));
    }
  });

  test('temperature files hold every recorded sector once', async () => {
    const sessions = await store(NAME, {
      runs: [{ ...overMidnight, sectors: 60 }, erased(2), { sectors: 60, shifted: [59] }],
    });
    const { lines } = await exportCsv(sessions, { doOnlyTemperature: true, separator: 'Tab' });
    expect(lines[0].slice(1, 3)).toEqual(['Date ISO String\tTemperature [°C]', '2024-01-31T23:55:00.000Z\t20']);
    // Two runs of 60 sectors give 120 rows; the two erased sectors between them add none.
    expect(lines.flatMap((file) => file.slice(2))).toHaveLength(120);
    const fromMidnight = await exportCsv(sessions, {
      doOnlyTemperature: true,
      separator: 'Tab',
      startDate: '2024-02-01T00:00:00.000Z',
    });
    expect(fromMidnight.lines).toEqual([lines[1]]);
  });

  test('closing the progress window keeps what is written, but with the main one it goes; mixed sessions are refused', async () => {
    const sessions = await store(NAME, { runs: [overMidnight, { sectors: 60, pause: 600_000 }] });
    // Progress is reported after a piece is written, so closing the window there cancels the
    // export with the first file complete.
    vi.spyOn(ProgressWindowService, 'progress').mockImplementation(() => windows[0].close());
    expect(await exportCsv(sessions, { excelOptimized: true })).toMatchObject({
      result: failure('cancel'),
      names: ['2024-01-31-Part000.csv'],
    });
    const main = new FakeWindow({ name: 'Main' });
    ProgressWindowService.getParent = () => main;
    // Closes the export's own window and then its parent, which must leave no file behind.
    vi.spyOn(ProgressWindowService, 'progress').mockImplementation(() =>
      [windows.at(-1), main].forEach((it) => it?.close()),
    );
    expect(await exportCsv(sessions, { split: 'single file' })).toMatchObject({ result: failure('cancel'), names: [] });
    ProgressWindowService.getParent = undefined;
    const others = await store('ACC_Collar2.bin', { runs: [overMidnight] });
    expect((await exportCsv([...sessions, ...others])).result).toEqual(failure('invalid session group'));
  });

  // Six hours at 32 Hz are 691,200 samples, while twelve would be 1,382,400 and exceed the
  // million.
  test('pieces hold a million samples at most, and overlapping sessions count once', () => {
    const at = (hour: number) => new Date(Date.UTC(2024, 0, 1, hour)).toISOString();
    // Together the sessions cover 0 to 20 h without a gap. The range ends at 19 h, so the last
    // piece has one hour, and the session from 2 to 3 h adds no piece.
    const sessions = [
      [0, 18],
      [2, 3],
      [4, 20],
    ].map(([from, to]) => ({ startDate: at(from), endDate: at(to), sampleRate: 32 }) as MotionSessionDto);
    const options = { sessions, startDate: at(0), endDate: at(19), separator: ',', excelOptimized: true };
    const pieces = getCalls({ ...options, split: 'single file' }, '', 'ACC_1');
    expect(pieces.map(({ path, startDate, endDate }) => [path, startDate, endDate])).toEqual([
      ['ACC_1-Part000.csv', at(0), at(6)],
      ['ACC_1-Part001.csv', at(6), at(12)],
      ['ACC_1-Part002.csv', at(12), at(18)],
      ['ACC_1-Part003.csv', at(18), at(19)],
    ]);
  });

  test('numbers are written with four decimals, halves away from zero', async () => {
    // 0.03125 lies exactly halfway between two four-decimal numbers and becomes 0.0313, its
    // negative -0.0313. 0.99996 has to carry over into 1.0000.
    const values = Float32Array.of(0.03125, -0.03125, -0.00001, -0, 23.8125, 0.99996);
    const time = Float64Array.from(values, (_, i) => 999.7 * i);
    const bytes = await new SampleRows(',').format({
      time,
      xyz: [values, values, values],
      temperature: Int8Array.of(-12, -128),
    });
    // Two temperatures serve six samples, three each. -128 stands for none and leaves the field
    // empty. Times are cut to whole milliseconds, so 999.7 becomes 999.
    const expected = [...values].map((value, i) => {
      const text = value.toFixed(4);
      return `${new Date(Math.floor(time[i])).toISOString()},${text},${text},${text},${i < 3 ? -12 : ''}\n`;
    });
    expect(Buffer.from(bytes).toString()).toBe(expected.join(''));
  });
});

describe('import', () => {
  test('an export comes back for another collar with the same values on the same axes', async () => {
    const [source] = await store(NAME, { runs: [overMidnight] });
    const { lines } = await exportCsv([source], { split: 'single file', withTemperature: true });
    // The name wins over the `Collar: 1` line inside the file. That same line carries the 8 g
    // range, which the copy must take over.
    expect(await importCsv('Collar 2.csv', lines[0])).toEqual(SUCCESS);
    const [copy] = await MotionDao.getSessions({ collarIds: [2] });
    expect(copy).toMatchObject({ sampleRate: 25, sensorRange: 8 });
    const [original, imported] = [await allSamples(source), await allSamples(copy)];
    expect(imported.xyz?.map((axis) => axis.slice(0, 9000))).toEqual(original.xyz?.map((axis) => axis.slice(0, 9000)));
    expect(imported.temperature?.[5]).toBe(20);
  });

  test('a foreign table with decimal commas, day-first dates and whole seconds', async () => {
    // Ten rows share each whole second, so the rate can only come from counting rows between
    // changes: 480 rows in 48 s give 10 Hz.
    const rows = Array.from({ length: 3000 }, (_, i) => {
      const clock = new Date(Math.floor(i / 10) * 1000).toISOString().slice(11, 19);
      return `05.03.2024 ${clock};"0,5";-0,25;1,0`;
    });
    // The byte-order mark must not spoil the first column's name, and the `note` row is skipped as
    // it has no time. No range or unit is named, so `0,5` marks the values as g.
    expect(await importCsv('acc-1.CSV', ['\uFEFFUTC Time;X-Axis;Y-Axis;Z-Axis', 'note;;;', ...rows])).toEqual(SUCCESS);
    const [session] = await MotionDao.getSessions();
    expect(session).toMatchObject({ startDate: '2024-03-05T00:00:00.000Z', sampleRate: 10 });
    expect((await allSamples(session)).xyz?.map((axis) => axis[7])).toEqual([0.5, -0.25, 1]);
  });

  test('bursts that the list would hide are refused, and leave nothing behind', async () => {
    // Three bursts of 650 samples at 10 Hz, 65 s each, with ten minutes between them.
    const times = Array.from(
      { length: 3 * 650 },
      (_, i) => Date.UTC(2025, 2) + i * 100 + Math.floor(i / 650) * 600_000,
    );
    const rows = times.map((time) => `${new Date(time).toISOString()},0.5,0.25,1.0`);
    const error = 'Error importing file collar1.csv: no sessions found';
    expect(await importCsv('collar1.csv', ['time,x,y,z', ...rows])).toEqual(failure(error));
    expect(await MotionDao.getFiles()).toEqual([]);
    // The motion folder is looked at as well, as a file could be missing from the list and still
    // lie on disk.
    expect(readdirSync(MotionFileUtil.path())).toEqual([]);
  });

  // An empty file and one with only a date before 2000 fail alike, as neither has a usable row.
  // Collar 9 is refused before its table is read.
  test.each([
    ['collar1.csv', [], 'No data rows found in CSV'],
    ['collar1.csv', ['time,x,y,z', '1999-01-01 10:00:00,1,2,3'], 'No data rows found in CSV'],
    ['collar1.csv', ['time,x,z'], "Required column 'y-axis' not found in CSV header"],
    ['collar9.csv', ['time,x,y,z'], '9 unauthorized'],
    ['walk.csv', ['time,x,y,z'], 'wrong filename: could not find Collar ID in walk.csv'],
  ])('%s with %j is refused', async (name, lines, error) => {
    expect(await importCsv(name, lines)).toEqual(failure(`Error importing file ${name}: ${error}`));
  });

  // No such files exist, so the number has to come from the name. In the last one the date is
  // taken out first, or 2024 would be found.
  test.each([
    ['COLLAR_- 77 acc5.csv', 77],
    ['ACC_12345-Part000.csv', 12345],
    ['2024-03-05 41001.csv', 41001],
  ])('%s is of collar %i', (name, id) => expect(CsvImportMotionHardware.extractCollarId(name)).toBe(id));

  // The default parser takes the day first, but 15 cannot be a month, so `3-15-2024` is read the
  // other way round. `.25` means 250 ms, and digits past the third are dropped.
  test.each([
    ['12/01/2024 10:00:00', '2024-01-12T10:00:00.000Z'],
    ['"05.03.24 13:45:10,250"', '2024-03-05T13:45:10.250Z'],
    ['2024-03-05T01:45:10.25PM', '2024-03-05T13:45:10.250Z'],
    ['3-15-2024 12:05:00 am', '2024-03-15T00:05:00.000Z'],
    ['2024-03-05T10:00:00.123456Z', '2024-03-05T10:00:00.123Z'],
    ['2024/03/05', '2024-03-05T00:00:00.000Z'],
  ])('%s is %s', (text, time) => expect(new CsvTimeParser().parseUtcTimeMs(text)).toBe(Date.parse(time)));

  test('the date order and the rate are told from the rows', () => {
    // The second number changes from 01 to 02, so it is the day.
    expect(detectSlashMonthFirst(['12/01/2024 10:00', '12/02/2024 10:00'])).toBe(true);
    // The changing first number outweighs the PM, which decides only when the dates leave it open,
    // as in the next case.
    expect(detectSlashMonthFirst(['01/02/2024 1:00 PM', '02/02/2024 1:00 PM'])).toBe(false);
    expect(detectSlashMonthFirst(['01/02/2024 1:00 PM'])).toBe(true);
    // 1999 is followed by 1249, so it is a second late and counts as 999; 2999 likewise becomes
    // 1999. Four steps from 1249 to 2249 then take 1000 ms, which is 4 Hz.
    expect(detectSampleRate([1999, 1249, 1499, 1749, 2999, 2249])).toEqual({ sampleRate: 4, firstTime: 999 });
    // A step of 4000 ms breaks the run after one sample, so the default rate applies.
    expect(detectSampleRate([5000, 9000]).sampleRate).toBe(32);
  });
});
