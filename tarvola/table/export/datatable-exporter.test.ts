/*
 * Runs the exporter from request to download and looks at the files that would be saved. Creating
 * an object URL and clicking a link are replaced by spies, which collect name and content in
 * `saved`. Helpers take the time out of the names and unpack archives, so that exact texts can be
 * compared.
 */
import { strFromU8, unzipSync } from 'fflate';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DatatableExporter, type DatatableExportRequest } from './datatable-exporter';

/**
 * Device 100 comes before device 9 and has its newer fix first, so the expected order of files and
 * tracks cannot come from the rows as they stand. Device 9 has neither time nor coordinates.
 */
const rows = [
  { idDevice: 100, note: 'a;b', acquisitionTime: '2025-01-03T00:00:00Z', latitude: 3, longitude: 3 },
  { idDevice: 100, note: 'plain', acquisitionTime: '2025-01-01T00:00:00Z', latitude: 1, longitude: 1 },
  { idDevice: 9, note: '' },
];

let saved: { name: string; blob: Blob }[];

beforeEach(() => {
  saved = [];
  const addresses = vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:file');
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    // The mocked address is the same for each file, so the content is taken from the latest call
    // that asked for one.
    const blob = addresses.mock.lastCall?.[0];
    if (blob instanceof Blob) saved.push({ name: withoutTime(this.download), blob });
  });
});
afterEach(() => vi.restoreAllMocks());

/**
 * Replaces a time such as 2025-Jan-03_00-00-00, which changes from run to run.
 */
const withoutTime = (name: string) => name.replace(/\d{4}-[A-Z][a-z]{2}-\d\d_\d\d-\d\d-\d\d/, 'TIME');

async function run(
  exportType: 'csv' | 'kml',
  isSingleFile: boolean,
  rest?: Partial<DatatableExportRequest<(typeof rows)[number]>>,
) {
  // The latitude is named in the column order below but barred from the export, so it must be
  // missing from the texts.
  const columns = [
    { fieldName: 'idDevice' },
    { fieldName: 'note', csvHeader: 'Remark' },
    { fieldName: 'latitude', disableCsvExport: true },
  ];
  await DatatableExporter.csv({
    data: rows,
    columnOrder: ['note', 'latitude', 'idDevice'],
    exportOptions: { exportType, isSingleFile, csvSeparator: ';' },
    datatableConfig: { title: 'Virtual Fence Events', columns },
    ...rest,
  });
}

async function entries(): Promise<string[][]> {
  const archive = unzipSync(new Uint8Array(await saved[0].blob.arrayBuffer()));
  return Object.entries(archive).map(([name, bytes]) => [withoutTime(name), strFromU8(bytes)]);
}

test('one file holds the shown columns in their order', async () => {
  await run('csv', true);
  expect(saved[0].name).toBe('Virtual-Fence Events-TIME.csv');
  // The note a;b is quoted because it contains the separator, and the empty note leaves nothing
  // before its semicolon.
  expect(await saved[0].blob.text()).toBe('Remark;Id Device\n"a;b";100\nplain;100\n;9');
});

test('several devices give an archive in the order of their ids', async () => {
  await run('csv', false);
  // Ids are ordered as numbers: 9 comes before 100, which an order by text would reverse.
  expect(await entries()).toEqual([
    ['Virtual-Fence Events-Collar9-TIME.csv', 'Remark;Id Device\n;9'],
    ['Virtual-Fence Events-Collar100-TIME.csv', 'Remark;Id Device\n"a;b";100\nplain;100'],
  ]);
});

test('entry names neither collide nor form paths', async () => {
  // Both devices get the same title, so the second name is numbered, and the slash becomes an
  // underscore.
  await run('csv', false, { multipleFileOptions: { groupBy: (row) => row.idDevice, titleName: () => '../x-' } });
  expect((await entries()).map(([name]) => name)).toEqual([
    'Virtual-Fence Events-.._x-TIME.csv',
    'Virtual-Fence Events-.._x-TIME (2).csv',
  ]);
});

test('a track starts at the oldest fix, and a device without coordinates gives no file', async () => {
  await run('kml', false);
  expect(saved.map(({ name }) => name)).toEqual(['Positions-100-TIME.kml']);
  const kml = new DOMParser().parseFromString(await saved[0].blob.text(), 'application/xml');
  expect(kml.querySelector('Placemark coordinates')?.textContent).toBe('1.0000000,1.0000000,0');
});

test('portions give the files of the whole, and nothing is saved when they break off', async () => {
  async function* portions(isWhole: boolean) {
    // The row held back belongs to device 100, so that device's lines come from two portions, and
    // "plain" now stands before "a;b".
    yield rows.slice(1);
    if (!isWhole) throw new Error('broken off');
    yield rows.slice(0, 1);
  }
  await run('csv', false, { data: portions(true) });
  expect(await entries()).toEqual([
    ['Virtual-Fence Events-Collar9-TIME.csv', 'Remark;Id Device\n;9'],
    ['Virtual-Fence Events-Collar100-TIME.csv', 'Remark;Id Device\nplain;100\n"a;b";100'],
  ]);

  saved = [];
  for (const form of ['csv', 'kml'] as const) {
    // One portion has already been delivered when the error comes, yet no download may have
    // started.
    await expect(run(form, true, { data: portions(false) })).rejects.toThrow('broken off');
  }
  expect(saved).toEqual([]);
});
