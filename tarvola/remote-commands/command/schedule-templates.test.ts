/*
 * Tests two services against a faked HTTP backend: the store of schedule templates and the import
 * of schedule files. The first test changes the store's filter, lets the fake clock run and checks
 * which requests leave and what the store then lists. The second walks an import through a
 * refusal, the question to the user and, on confirmation, a second request. Both read requests
 * through one helper, which fails when none or several match.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { click, eventually, screenProviders } from '#web/shared/testing/screen';
import {
  defaultSkipCountNotSupportedMessage,
  TessaryXFileImportService,
} from '../schedules/files/tessary-x-file-import.service';
import { ScheduleServices } from '../schedules/schedule-services';
import { fileChoice, ruleWith } from '../testing/schedule-fixtures';
import { AppScheduleTemplatesProviderService } from './app-schedule-templates-provider.service';
import { ScheduleTemplatesProviderService } from './schedule-templates-provider';

const notices = { success: vi.fn(), error: vi.fn() };
/**
 * expectOne also takes the match off the open requests, so a later call for the same path finds
 * the next request and not the old one.
 */
const requestTo = (path: string) => TestBed.inject(HttpTestingController).expectOne(({ url }) => url.endsWith(path));

beforeEach(() => {
  vi.clearAllMocks();
  TestBed.configureTestingModule({
    providers: [
      screenProviders,
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: SnackbarService, useValue: notices },
      { provide: ScheduleTemplatesProviderService, useExisting: AppScheduleTemplatesProviderService },
    ],
  });
});
// The first test replaces the timers, and the second one needs real ones to wait.
afterEach(() => vi.useRealTimers());

test('the store loads once for each settled filter, also after a failure', () => {
  vi.useFakeTimers();
  const store = TestBed.inject(ScheduleTemplatesProviderService);
  // The tick comes first, so that pending effects have run before the clock moves on by 300 ms.
  const pause = () => {
    TestBed.tick();
    vi.advanceTimersByTime(300);
  };
  // The second round proves that a failure is not kept as a result: the same empty filter asks the
  // cloud again.
  for (const _openedPage of ['first', 'again']) {
    store.resetFilter();
    pause();
    requestTo('/schedule-templates').flush('', { status: 500, statusText: 'Failed' });
    expect([store.templates(), store.isLoading()]).toEqual([undefined, false]);
  }

  // Both changes fall before one pause, so a single request has to cover them.
  store.setScheduleType('GPS');
  store.setTemplateName('elk');
  pause();
  // Of these four, Elk drops out by its type and Wolf by its name. The two left match "elk" in any
  // case and come out ordered by name, not in the order of the reply.
  const stored = { 'b Elk': 'GPS', 'A ELK': 'GPS', Elk: 'VHF', Wolf: 'GPS' };
  requestTo('/schedule-templates').flush(
    Object.entries(stored).map(([templateName, scheduleType]) => ({ templateName, schedule: { scheduleType } })),
  );
  expect(store.templates()?.map(({ templateName }) => templateName)).toEqual(['A ELK', 'b Elk']);

  store.setTemplateName('elk');
  pause();
  // Setting the same name again is no new filter, so no request may be open here.
  TestBed.inject(HttpTestingController).verify();

  store.resetFilter();
  pause();
  requestTo('/schedule-templates').flush('', { status: 500, statusText: 'Failed' });
  // The four templates loaded before outlast this failure, and without a filter they are all
  // listed.
  expect(store.templates()).toHaveLength(4);
});

test.each(['Confirm', 'Cancel'])('a Tessary X file with the default skip count asks once: %s', async (answer) => {
  const choice = fileChoice(' <a>\r\n\r\n</a> \n', 'elk.qgsf');
  // Not awaited yet, because the import ends after the question below has been answered.
  const loaded = TestBed.inject(TessaryXFileImportService).importScheduleFromEvent(choice, 'PROXIMITY');
  const first = await eventually(() => requestTo('/from-xml-string'));
  // The text goes out as lines, with the outer blanks trimmed and the empty line dropped.
  expect(first.request.body).toEqual(['<a>', '</a>']);
  // This very message makes the import ask; the answer then decides whether a second request
  // follows.
  first.flush({ message: defaultSkipCountNotSupportedMessage }, { status: 400, statusText: 'Bad Request' });
  await eventually(() => click(answer));

  if (answer === 'Confirm') {
    const second = await eventually(() => requestTo('/from-xml-string'));
    expect(second.request.urlWithParams).toContain('PROXIMITY&confirmDefaultSkipCountIsNotSupported=true');
    second.flush({ schedule: { scheduleType: 'PROXIMITY', rules: [ruleWith()] } });
  }
  expect(await loaded).toBe(answer === 'Confirm');
  expect(TestBed.inject(ScheduleServices).PROXIMITY.isFilledAndChanged()).toBe(answer === 'Confirm');
  expect(notices.success.mock.calls).toEqual(
    answer === 'Confirm' ? [['Loaded Proximity schedule from elk.qgsf.']] : [],
  );
  // The refusal leads to a question, not to an error notice, whichever answer is given.
  expect(notices.error).not.toHaveBeenCalled();
});
