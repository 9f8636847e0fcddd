import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { control, eventually, render, settle } from '#web/shared/testing/screen';
import { frameProviders } from '#web/shell/testing/frame-providers';
import { tableProviders } from '#web/table/testing/table-screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { at, calibration, drSession, fixAt } from '../../testing/motion-records';
import { DeadReckoningControlService } from '../dead-reckoning-control.service';
import { DeadReckoningSessionService } from '../dead-reckoning-session.service';
import { DeadReckoningSessionPageComponent } from './dead-reckoning-session-page.component';

test('running work stays in sight when its session gets further fixes', async () => {
  TestBed.configureTestingModule({ providers: [frameProviders(), tableProviders] });
  const begun = drSession({ calibrations: [calibration()] });
  const shell = fakeDesktopBridge({
    deadReckoning: {
      get: () => [begun],
      getPositions: () => [fixAt(0)],
      status: () => ({ stage: 'refining', session: begun }),
    },
  });
  TestBed.inject(DeadReckoningControlService).subscribe();
  await render(DeadReckoningSessionPageComponent);
  await eventually(() => expect(control('Stop')).toBeTruthy());

  const fixes = [fixAt(0), fixAt(50)];
  const grown = { ...begun, endDate: at(50), numberOfPositions: 6 };
  shell.serve({ deadReckoning: { get: () => [grown], getPositions: () => fixes } });
  const store = TestBed.inject(DeadReckoningSessionService);
  store.load();
  await eventually(() => expect(store.selectedPositions()).toEqual(fixes));
  shell.emit('deadReckoning', 'onStatus', {
    stage: 'refining',
    session: { ...begun, calibrations: [calibration({ refineProgress: 40 })] },
  });
  await settle();
  expect(control('Stop')).toBeTruthy();
  expect(store.tableData()).toMatchObject([{ numberOfPositions: 6, calibrations: [{ refineProgress: 40 }] }]);
});
