/*
 * Tests motion sessions, charts, raw table, import and export against a fake shell. Most samples
 * carry their own time as their value, in seconds since `origin`, so that an expected number tells
 * which sample is drawn or listed. Session borders are given in minutes since the same origin.
 * Tests that need charts go through `selectAllOf`, which fills the session store and waits for the
 * data; the others render a component or call a function directly.
 */
import { TestBed } from '@angular/core/testing';
import { beforeEach, describe, expect, test } from 'vitest';
import type { MotionDataRequest, MotionDataResponse, XyzSeries } from '#common/records/motion/motion-data';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import {
  click,
  control,
  eventually,
  mayWindowClose,
  render,
  setInputs,
  settle,
  texts,
  type,
} from '#web/shared/testing/screen';
import { frameProviders } from '#web/shell/testing/frame-providers';
import { columnTexts, tableProviders } from '#web/table/testing/table-screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { graphSeries } from './charts/graph/graph-series';
import { MotionGraphService } from './charts/motion-graph.service';
import { MotionScatterComponent } from './charts/scatter/motion-scatter.component';
import { scatterOptions } from './charts/scatter/scatter-options';
import { MotionDataService } from './data/motion-data.service';
import { seriesRequests } from './data/series-requests';
import { MotionExportComponent } from './export/motion-export.component';
import { MotionFileService } from './files/motion-file.service';
import { MotionTableComponent } from './raw-table/motion-table.component';
import { groupSessions, withoutOverlapped } from './sessions/motion-session-group';
import { MotionSessionService } from './sessions/motion-session.service';
import { fakeCharts } from './testing/fake-charts';
import { at, heldAnswers, motionSession, origin } from './testing/motion-records';
import { minute } from './time/time-span';

/**
 * All three axes hold the seconds since `origin`: a sample 1500 ms after it reads 1.5 on x, y and
 * z.
 */
function samplesAt(times: number[]) {
  const axis = () => Float32Array.from(times, (time) => (time - origin) / 1000);
  return { time: Float64Array.from(times), xyz: [axis(), axis(), axis()] } satisfies MotionDataResponse;
}

/** A sample each second, without those at exactly either end, as the shell answers. */
function everySecond({ startDate, endDate }: MotionDataRequest): MotionDataResponse {
  // From second 0 to second 120 this gives 1 to 119. A start of 0.5 also gives 1 as the first, and
  // an end of 1.5 still includes 1.
  const first = Math.floor(Date.parse(startDate) / 1000) + 1;
  const length = Math.ceil(Date.parse(endDate) / 1000) - first;
  return samplesAt(Array.from({ length }, (_, index) => (first + index) * 1000));
}

/**
 * Puts the groups straight into the store, without loading sessions from the shell. The shell is
 * returned so that a test can exchange its answers later, and the ids because chart data is kept
 * by group.
 */
async function selectAllOf(sessions: MotionSessionDto[]) {
  const shell = fakeDesktopBridge({ app: { performance: () => 'MEDIUM' }, motion: { getData: everySecond } });
  const groups = groupSessions(sessions);
  TestBed.inject(MotionSessionService).tableData.set(groups);
  const data = TestBed.inject(MotionDataService);
  data.select(groups.map(({ id }) => id));
  await settle();
  return { shell, data, ids: groups.map(({ id }) => id) };
}

beforeEach(() => {
  TestBed.configureTestingModule({ providers: [frameProviders(), tableProviders, fakeCharts().provider] });
});

describe('rows', () => {
  // Each case sets other sessions beside one from minute 0 to 600; `kept` lists the end minutes
  // that remain. In the case of two, minutes 300 to 900 are covered up to 600 by the first session
  // and from 500 on by the last, so the middle one goes although neither covers it alone.
  test.each([
    { name: 'a longer copy', others: [motionSession(0, 900)], kept: [900] },
    { name: 'a copy of a part', others: [motionSession(300, 500)], kept: [600] },
    { name: 'one that shares most of it', others: [motionSession(10, 610)], kept: [600, 610] },
    {
      name: 'two, of which the later one covers the rest of the other',
      others: [motionSession(300, 900), motionSession(500, 1200)],
      kept: [600, 1200],
    },
    { name: 'one of another sensor', others: [motionSession(0, 600, { dataType: 'MAG' })], kept: [600, 600] },
    { name: 'one without length', others: [motionSession(700, 700)], kept: [600] },
  ])('beside $name, the sessions that end at $kept stay', ({ others, kept }) => {
    expect(withoutOverlapped([motionSession(0, 600), ...others]).map(({ endDate }) => endDate)).toEqual(kept.map(at));
  });

  // The first session ends at minute 600. A start at 2039 leaves a gap one minute short of a day
  // and joins the row, while 2040 makes it a full day and starts a new one. An overlap, as from
  // 540, or another sensor range separates them as well.
  test.each([
    { next: motionSession(2039, 2100), rows: 1 },
    { next: motionSession(2040, 2100), rows: 2 },
    { next: motionSession(540, 2100), rows: 2 },
    { next: motionSession(601, 700, { sensorRange: 16 }), rows: 2 },
  ])('a session from $next.startDate makes $rows row(s)', ({ next, rows }) => {
    expect(groupSessions([motionSession(0, 600), next])).toHaveLength(rows);
  });

  test('tick and picked colour follow a recording to another row', async () => {
    const sessions = [motionSession(0, 60)];
    fakeDesktopBridge({ motion: { getSessions: () => sessions } });
    const store = TestBed.inject(MotionSessionService);
    store.load();
    await settle();
    const [{ id }] = store.tableData();
    store.updateColor(id, '#123456');
    // The fake shell hands out this same array, so the next load sees the addition. The new collar
    // is listed first and pushes the old recording to the second row, where its colour must be
    // found by id and not by position.
    sessions.push(motionSession(0, 60, { collarId: 3 }));
    store.load();
    await settle();
    expect(store.tableData()).toMatchObject([{ color: 'hsl(0, 80%, 45%)' }, { id, color: '#123456' }]);
  });
});

describe('charts', () => {
  // 6000 samples over 120 minutes are 50 a minute. The first session gets 3000 for its 60 minutes,
  // the second 1500 for the 30 that are still uncovered, and the third lies inside the first and
  // causes no request.
  test('overlapping sessions share the budget and ask for no time twice', () => {
    const span = { start: origin, end: origin + 120 * minute };
    expect(
      seriesRequests([motionSession(0, 60), motionSession(30, 90), motionSession(40, 50)], span, 6000),
    ).toMatchObject([
      { startDate: at(0), endDate: at(60), sampleSize: 3000 },
      { startDate: at(60), endDate: at(90), sampleSize: 1500 },
    ]);
  });

  test('the finer samples of the current window are spliced in, and those of a replaced one dropped', async () => {
    const { shell, data, ids } = await selectAllOf([motionSession(0, 1)]);
    const { answers, handler } = heldAnswers<MotionDataResponse>();
    shell.serve({ motion: { getData: handler } });
    // The same recording under another file path: its samples must still be found under the old
    // id.
    const renamed = groupSessions([motionSession(0, 1, { binFilePath: 'ACC_12_read_again.bin' })]);
    TestBed.inject(MotionSessionService).tableData.set(renamed);
    data.zoom({ start: at(0.5), end: at(1) });
    data.zoom({ start: at(0), end: at(0.5) });
    // The second window is answered first, and the late answer for the first window must change
    // nothing.
    answers[1](samplesAt([origin + 1500, origin + 2250, origin + 2500]));
    answers[0](samplesAt([origin + 40_500, origin + 41_500]));
    await settle();
    const drawn = data.chartData().get(ids[0])?.[0].data;
    // The finer samples span 1.5 to 2.5, so they replace the coarse one at 2, while 1 and 3 stay.
    // Of 59 samples one goes and three come, which makes 61; the two late ones would make it more.
    expect([...(drawn?.xyz[0].slice(0, 5) ?? [])]).toEqual([1, 1.5, 2.25, 2.5, 3]);
    expect(drawn?.time).toHaveLength(61);
  });

  test('a recording that has grown is not drawn from the cache', async () => {
    const { data, ids } = await selectAllOf([motionSession(0, 1)]);
    // Start and id stay the same and only the end moves, so a cache that went by id alone would
    // answer with the shorter recording.
    TestBed.inject(MotionSessionService).tableData.set(groupSessions([motionSession(0, 2)]));
    data.select(ids);
    await settle();
    expect(data.chartData().get(ids[0])?.[0].session.endDate).toBe(at(2));
  });

  // Only a differing collar or data type enters the name; another sensor range does not. The last
  // series is the z line of the second recording.
  test.each<[Partial<MotionSessionDto>, string]>([
    [{ sensorRange: 2 }, 'z'],
    [{ dataType: 'MAG' }, 'MAG - z'],
    [{ collarId: 3 }, '3 - z'],
    [{ collarId: 3, dataType: 'MAG' }, '3 MAG - z'],
  ])('beside a recording that differs in %j a line is named %s', async (changes, name) => {
    const { data } = await selectAllOf([motionSession(0, 1), motionSession(1, 2, changes)]);
    expect(graphSeries(data.chartData(), TestBed.inject(MotionGraphService)).at(-1)?.name).toBe(name);
  });

  test('short pieces make one line with gaps, in which a lone sample shows', () => {
    const piece = (times: number[], value: number) => {
      const axis = Float32Array.from(times, () => value);
      return {
        session: motionSession(0, 1),
        data: { time: Float64Array.from(times), xyz: [axis, axis, axis] as XyzSeries },
      };
    };
    // The pieces are handed over in the wrong order and must come out by time.
    const [x] = graphSeries(
      new Map([['', [piece([5], -0.09375), piece([1, 2], 0.5)]]]),
      TestBed.inject(MotionGraphService),
    );
    // A line needs two points, so a sample alone in its piece gets a symbol of its own. The null
    // after each piece breaks the line, and values are rounded to four decimals.
    const lone = { value: [5, -0.0938], symbol: 'circle', symbolSize: 3 };
    expect(x.data).toEqual([[1, 0.5], [2, 0.5], [2, null], lone, [5, null]]);
  });

  test('the cube grows to hold points and spheres', () => {
    const graph = TestBed.inject(MotionGraphService);
    // 1.234 is rounded up to 1.24, so the point stays inside, while the lower end keeps its -1.1.
    expect(scatterOptions([{ id: '', points: [[1.234, 0, 0, 0]] }], graph)).toMatchObject({
      yAxis3D: { min: -1.1, max: 1.24 },
    });
    // The offset of 0.1 moves the upper end of x to 1.2. The -0.2 belongs to z and leaves the
    // lower end of x alone.
    const sphere = { offset: [0.1, 0, -0.2] satisfies [number, number, number] };
    expect(scatterOptions([{ id: '', points: [], sphere }], graph)).toMatchObject({ xAxis3D: { min: -1.1, max: 1.2 } });
  });

  test('a failed fit leaves the Offset button usable', async () => {
    const { shell } = await selectAllOf([motionSession(0, 1)]);
    await render(MotionScatterComponent);
    // The fake shell has no answer for `getOffset` yet, so the first fit fails and leaves one
    // notice. It must have failed before the answer is served, or the test would show nothing.
    await eventually(() => expect(shell.notices).toHaveLength(1));
    shell.serve({ motion: { getOffset: () => ({ offset: [0.1, 0, -0.2], radius: 1, cost: 0, steps: 1 }) } });
    await settle();
    await click('Offset');
    await click('Offset');
    await eventually(() => expect(texts('desktop-offset-badge')[0]).toMatch(/X: 0.100.*Z: -0.200.*R: 1.000/));
  });
});

test('the raw table loses no sample at a page border, reaches the last page and stays there when the list is loaded again', async () => {
  fakeDesktopBridge({ motion: { getData: everySecond } });
  // Three sessions of two minutes with a minute between them. Each fills two pages, hence six, and
  // the second and third begin at 181 and 361 seconds.
  const groupOf = (changes?: Partial<MotionSessionDto>) =>
    groupSessions([0, 3, 6].map((from) => motionSession(from, from + 2, changes)))[0];
  const fixture = await render(MotionTableComponent, { sessionGroup: groupOf() });
  // The loop clicks once more on the sixth page, where the table must stay: 460 is expected again
  // below.
  for (const firstX of ['1.0000', '101.0000', '181.0000', '280.0000', '361.0000', '460.0000']) {
    await eventually(() => expect(columnTexts(1)[0]).toBe(firstX));
    await click('Next page');
  }
  expect(texts('.page-number .muted')).toEqual(['of 6']);

  // Another file path is still the same recording and keeps the page; another collar is a new one
  // and starts at the first.
  await setInputs(fixture, { sessionGroup: groupOf({ binFilePath: 'ACC_12_read_again.bin' }) });
  await settle();
  expect(columnTexts(1)[0]).toBe('460.0000');
  await setInputs(fixture, { sessionGroup: groupOf({ collarId: 13 }) });
  await eventually(() => expect(columnTexts(1)[0]).toBe('1.0000'));
});

test('from both sides of a gap in the recording, the raw table leads to the other', async () => {
  // Nothing is recorded from second 210 to 540. The page from 201 is therefore followed by the one
  // from 541, and going back from there must skip the empty stretch too.
  const isRecorded = (time: number) => time < origin + 3.5 * minute || time > origin + 9 * minute;
  const getData = (request: MotionDataRequest) => samplesAt([...everySecond(request).time!].filter(isRecorded));
  fakeDesktopBridge({ motion: { getData } });
  const [sessionGroup] = groupSessions([motionSession(0, 20)]);
  await render(MotionTableComponent, { sessionGroup });
  for (const [step, firstX] of [
    ['Next page', '101.0000'],
    ['Next page', '201.0000'],
    ['Next page', '541.0000'],
    ['Previous page', '201.0000'],
  ]) {
    await click(step);
    await eventually(() => expect(columnTexts(1)[0]).toBe(firstX));
  }
});

/** Notes while it answers whether the window may close without a question. */
function watchedRequest() {
  // The question is put while the request is being answered, the moment at which closing would cut
  // it short.
  const mayClose: boolean[] = [];
  const answer = () => {
    mayClose.push(mayWindowClose());
    return { success: true };
  };
  return { mayClose, answer };
}

test('the window asks before it closes on an import', () => {
  const { mayClose, answer } = watchedRequest();
  fakeDesktopBridge({ motion: { binImport: answer } });
  TestBed.inject(MotionFileService).importFiles();
  // Nothing is awaited before this, so the request must go out within the call itself.
  expect(mayClose).toEqual([false]);
});

test('picked days are exported whole, but not beyond the recording, and the window asks before it closes', async () => {
  const { mayClose, answer } = watchedRequest();
  const shell = fakeDesktopBridge({ motion: { csvExport: answer } });
  await render(MotionExportComponent, { sessionGroups: groupSessions([motionSession(90, 4000)]) });
  for (const choice of ['timespan', 'Tab']) await click(document.querySelector<HTMLElement>(`input[value=${choice}]`)!);
  // An unreadable day must block the export, since it would count as no day at all.
  await type('[matStartDate]', 'soon');
  expect(control('export')).toHaveProperty('disabled', true);
  await type('[matStartDate]', '2024-05-03');
  await type('[matEndDate]', '2024-05-04');
  await click('export');
  // The recording starts on the first picked day, so its own start, minute 90, is sent. It runs on
  // past the last picked day, which is therefore exported up to its last millisecond.
  expect(shell.callsTo('motion', 'csvExport')).toMatchObject([
    [{ startDate: at(90), endDate: '2024-05-04T23:59:59.999Z', separator: 'Tab', split: 'single file' }],
  ]);
  // False while the export ran, true once it was done: the guard must be released again.
  expect([...mayClose, mayWindowClose()]).toEqual([false, true]);
});

test('a range becomes valid with whichever of its days is mended', async () => {
  const fixture = await render(MotionExportComponent, { sessionGroups: groupSessions([motionSession(90, 9000)]) });
  await click(document.querySelector<HTMLElement>('input[value=timespan]')!);
  // Field, day and whether the range is valid afterwards. Moving the start to the 5th, behind an
  // end on the 4th, breaks the range and a new end mends it; an end on the 3rd breaks it again,
  // and this time a new start does.
  const typed: [string, string, boolean][] = [
    ['[matStartDate]', '2024-05-04', true],
    ['[matEndDate]', '2024-05-04', true],
    ['[matStartDate]', '2024-05-05', false],
    ['[matEndDate]', '2024-05-05', true],
    ['[matEndDate]', '2024-05-03', false],
    ['[matStartDate]', '2024-05-03', true],
  ];
  for (const [field, day, isValid] of typed) {
    await type(field, day);
    expect(control('export'), `${field} ${day}`).toHaveProperty('disabled', !isValid);
  }

  // Another recording takes the place of this one while the field is away.
  for (const [time, isValid] of [
    [90_000, false],
    [90, true],
  ] as const) {
    // Switching to all data and back takes the field away and brings it back with the days still
    // in the form. They must be checked against the new recording: one that starts 90,000 minutes,
    // or 62.5 days, after `origin` does not contain 3 May, while the one from minute 90 does.
    await click(document.querySelector<HTMLElement>('input[value=all]')!);
    await setInputs(fixture, { sessionGroups: groupSessions([motionSession(time, time + 9000)]) });
    await click(document.querySelector<HTMLElement>('input[value=timespan]')!);
    expect(control('export'), `${time}`).toHaveProperty('disabled', !isValid);
  }
});
