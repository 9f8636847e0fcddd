/*
 * Checks that a session under refinement keeps its Stop control and its progress when the list is
 * loaded again with a changed session. The test renders the page with running work, swaps the
 * answers of the fake bridge, reloads the store and then emits a status that still carries the
 * earlier session.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import type { DrSessionDto } from '#common/records/motion/dead-reckoning';
import { control, eventually, render, settle } from '#web/shared/testing/screen';
import { frameProviders } from '#web/shell/testing/frame-providers';
import { tableProviders } from '#web/table/testing/table-screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { at, calibration, drSession, fixAt, motionSession } from '../../testing/motion-records';
import { DeadReckoningControlService } from '../dead-reckoning-control.service';
import { DeadReckoningSessionService } from '../dead-reckoning-session.service';
import { DeadReckoningSessionPageComponent } from './dead-reckoning-session-page.component';

test.each<[string, Partial<DrSessionDto>]>([
  ['gets further fixes', {}],
  ['is taken over by a longer recording', { accSession: motionSession(-60, 50) }],
])('running work stays in sight when its session %s', async (_, change) => {
  TestBed.configureTestingModule({ providers: [frameProviders(), tableProviders] });
  const begun = drSession({ calibrations: [calibration()] });
  const shell = fakeDesktopBridge({
    deadReckoning: {
      get: () => [begun],
      getPositions: () => [fixAt(0)],
      status: () => ({ stage: 'refining', session: begun, calibrationId: 1 }),
    },
  });
  TestBed.inject(DeadReckoningControlService).subscribe();
  await render(DeadReckoningSessionPageComponent);
  await eventually(() => expect(control('Stop')).toBeTruthy());

  const fixes = [fixAt(0), fixAt(50)];
  const another = calibration({ id: 2 });
  const grown = { ...begun, ...change, endDate: at(50), numberOfPositions: 6, calibrations: [calibration(), another] };
  shell.serve({ deadReckoning: { get: () => [grown], getPositions: () => fixes } });
  const store = TestBed.inject(DeadReckoningSessionService);
  store.load();
  // Waiting for the new fixes makes sure that the status below meets the grown session and not the
  // one from the start.
  await eventually(() => expect(store.selectedPositions()).toEqual(fixes));
  // This status knows one calibration, while the loaded session has two. The expectations want 40
  // on the first and still six positions and both calibrations, so the progress has to be merged
  // in and the status's session must not replace the loaded one.
  shell.emit('deadReckoning', 'onStatus', {
    stage: 'refining',
    calibrationId: 1,
    session: { ...begun, calibrations: [calibration({ refineProgress: 40 })] },
  });
  await settle();
  expect(control('Stop')).toBeTruthy();
  expect(store.tableData()).toMatchObject([
    { numberOfPositions: 6, calibrations: [{ refineProgress: 40 }, { refineProgress: 0 }] },
  ]);
});
