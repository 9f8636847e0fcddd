/*
 * Feeds damaged schedule files through the two import paths, the JSON export and the Tessary X
 * file, and accepts one of two outcomes: rules that the editors can work with, or a clear error.
 * Each test damages a sound file, imports it for a type and, once rules are loaded, puts them
 * through the calendars and the assembly of the schedule to send. The cloud and the snackbar are
 * replaced by stubs; the latter keeps its last error text in a shared variable, from which a
 * refused Tessary X import gets its error.
 */
import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, of } from 'rxjs';
import * as fc from 'fast-check';
import { beforeEach, expect, test } from 'vitest';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import { damagedMembers, damagedText } from '#common/testing/damage';
import { expectResultOrClearError, generated } from '#common/testing/generated-cases';
import { readScheduleXml } from '#stand-ins/cloud/commands/schedule-xml';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { screenProviders } from '#web/shared/testing/screen';
import { ScheduleTemplatesProviderService } from '../../command/schedule-templates-provider';
import { CalendarCalculationService } from '../../model/calendar-calculation.service';
import * as camera from '../../model/camera-calculation';
import { scheduleConfigOf } from '../../model/schedule-config';
import { importScheduleJson, toScheduleJsonExport } from '../../model/schedule-json';
import { cameraRuleWith, fileChoice, ruleWith } from '../../testing/schedule-fixtures';
import { ScheduleServices } from '../schedule-services';
import { TessaryXFileImportService } from './tessary-x-file-import.service';

type Type = 'GPS' | 'VHF' | 'CAMERA';

const calendar = new CalendarCalculationService();
/**
 * Months count from zero in `Date.UTC`, so this is 10 May 2026.
 */
const someDay = Date.UTC(2026, 4, 10);
const types = fc.constantFrom<Type>('GPS', 'VHF', 'CAMERA');
/**
 * Written by the snackbar stub below.
 */
let notice: string;

beforeEach(() => {
  const snackbar = { error: (message: string) => (notice = message), success: () => undefined };
  // The stub takes no third argument, so the import's `isConfirmed` changes nothing here and the
  // question about the skip count is not part of these tests.
  const cloud = {
    fromXmlString: (type: Type, lines: string[]) => of({ schedule: readScheduleXml(lines.join('\n'), type, true) }),
  };
  TestBed.configureTestingModule({
    providers: [
      screenProviders,
      provideHttpClient(),
      { provide: SnackbarService, useValue: snackbar },
      { provide: ScheduleTemplatesProviderService, useValue: cloud },
    ],
  });
});

/** Does with the loaded rules what their editor does: checks them, draws their calendar, and makes the schedule to send. */
function useLoadedRules(type: Type): void {
  const schedules = TestBed.inject(ScheduleServices);
  const { rules = [], cameraScheduleRules = [] } = schedules[type].toSchedule();
  const config = scheduleConfigOf(type === 'VHF' ? type : 'GPS');
  for (const rule of rules) {
    calendar.schedulesInDay(rule, someDay, config);
    calendar.numberOfSchedulesInMonth(rule, someDay, config);
  }
  for (const rule of cameraScheduleRules) {
    camera.schedulesInDay(rule, someDay);
    camera.numberOfSchedulesInMonth(rule, someDay);
  }
  const toSend = schedules.filledSchedules();
  // The replacer sees a number before it is serialised. Without it NaN and Infinity would quietly
  // become null in the JSON, and a broken calculation would go unnoticed.
  JSON.stringify(toSend, (_, value: unknown) => {
    if (typeof value === 'number') expect(value).toSatisfy(Number.isFinite);
    return value;
  });
}

test('a damaged schedule export is loaded or refused', generated, () => {
  // `chain` draws the type first, because the schedule to damage depends on it.
  const files = types.chain((type) => {
    const schedule: ScheduleDto =
      type === 'CAMERA'
        ? {
            scheduleType: type,
            cameraScheduleRules: [
              cameraRuleWith(),
              cameraRuleWith({ cameraScheduleRuleType: 'PICTURE', pictureInterval: 5 }),
            ],
          }
        : { scheduleType: type, rules: [ruleWith(), ruleWith({ periodLength: 10_080 }, { offset: 60 })] };
    // The export's own `exportedAt` is overwritten with a constant, so that the field brings
    // nothing variable into the text.
    const file = { ...toScheduleJsonExport(schedule), exportedAt: '' };
    // With weights of 1 and 3, about a quarter of the cases damage the raw text and the rest
    // damage members of the object, which stays valid JSON and so gets past the parser.
    const texts = fc.oneof(damagedText(fc.constant(JSON.stringify(file))), {
      arbitrary: damagedMembers(fc.constant(file)).map((value) => JSON.stringify(value)),
      weight: 3,
    });
    return fc.record({ type: fc.constant(type), text: texts });
  });
  return expectResultOrClearError(files, async ({ type, text }) => {
    const schedules = TestBed.inject(ScheduleServices);
    // `beforeEach` runs once for a test, not for each generated file, so the rules of the previous
    // case have to be cleared here.
    schedules.resetSchedules();
    const { schedule, error } = await importScheduleJson(fileChoice(text), type);
    if (error) throw error;
    // A file without rules gives false, which counts as a result too; there is nothing to use
    // then.
    if (await firstValueFrom(schedules.loadSchedule(type, of(schedule)))) useLoadedRules(type);
  });
});

test('a damaged schedule file of Tessary X is loaded or refused', generated, () => {
  // Holds a rule and a camera rule, so that one text serves the three types.
  const xml = `<schedule>
    <rule startTime="2026-01-01" endTime="2049-12-31" periodLength="1440" skipCount="0">
      <sequence offset="0" duration="1440" fixRate="3600"/>
    </rule>
    <cameraRule type="VIDEO" trigger="TIMER" triggerValue="120" startTime="2026-01-01T00:00:00Z"
      endTime="2049-01-01T00:00:00Z" cycleTime="86400" onTime="86400" size="10" cameraFormatId="1"/>
  </schedule>`;
  return expectResultOrClearError(fc.tuple(types, damagedText(fc.constant(xml))), async ([type, text]) => {
    TestBed.inject(ScheduleServices).resetSchedules();
    // Cleared so that the text thrown below belongs to this file and not to an earlier one.
    notice = '';
    if (!(await TestBed.inject(TessaryXFileImportService).importScheduleFromEvent(fileChoice(text), type)))
      throw notice;
    useLoadedRules(type);
  });
});
