/*
 * The test opens the motion page on a fake desktop shell whose lists are empty, then makes the
 * shell serve two recordings and clicks the import button. The rows can therefore come only from
 * the reload after the import.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { click, eventually, render } from '#web/shared/testing/screen';
import { frameProviders } from '#web/shell/testing/frame-providers';
import { columnTexts, tableProviders } from '#web/table/testing/table-screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { fakeCharts } from '../testing/fake-charts';
import { motionSession } from '../testing/motion-records';
import { MotionPageComponent } from './motion-page.component';

test('an import reloads both lists, and the table shows the recordings of an hour or more', async () => {
  TestBed.configureTestingModule({ providers: [frameProviders(), tableProviders, fakeCharts().provider] });
  const shell = fakeDesktopBridge({
    app: { performance: () => 'MEDIUM' },
    motion: { getSessions: () => [], getSharedFiles: () => [], binImport: () => ({ success: true }) },
    deadReckoning: { get: () => [] },
  });
  await render(MotionPageComponent);

  // The two recordings lie on either side of the one-hour limit. Collar 13 has the one of 59
  // minutes, so its absence from the column shows that the duration filter applies without a
  // user's choice.
  const imported = [motionSession(0, 60), motionSession(0, 59, { collarId: 13 })];
  shell.serve({ motion: { getSessions: () => imported } });
  await click('Import .bin files e.g. ACC_Collar12345.binv2 or .csv from Tessary X');
  await eventually(() => expect(columnTexts(1)).toEqual(['12']));
  expect(shell.callsTo('motion', 'binImport')).toHaveLength(1);
  expect(shell.callsTo('deadReckoning', 'get')).toHaveLength(1);
});
