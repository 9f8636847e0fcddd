import type { PositionDto } from '#common/records/events/position';
import type { CloudState } from '../../cloud/store/state';
import { FIRST_FIX_DELAY, FIX_INTERVAL, SimulatedWalk } from '../../motion/simulated-walk';
import { DAY, iso, startOfDay } from '../time';
import { track, type TrackPlan } from '../track';
import type { Period } from './scene';

const COLLAR_ID = 41001;
const DAYS_AGO = 6;

/** The walk whose motion files the cloud shares; none in a project that does not reach back so far. */
export function recordedWalk({ now, historyDays }: Period): CloudState['recordedWalk'] {
  if (historyDays <= DAYS_AGO) return undefined;
  return { collarId: COLLAR_ID, start: startOfDay(now) - DAYS_AGO * DAY - FIRST_FIX_DELAY };
}

/** A collar's track. On the collar that recorded it, one day gives way to the walk. */
export function trackWithRecordedWalk(period: Period, plan: TrackPlan): PositionDto[] {
  const usual = [...track(plan)];
  const recorded = recordedWalk(period);
  if (recorded?.collarId !== plan.collarId) return usual;

  const from = recorded.start + FIRST_FIX_DELAY;
  const before = usual.filter(({ acquisitionTime = '' }) => acquisitionTime < iso(from));
  const last = before.findLast(({ isValid }) => isValid);
  const origin = { latitude: last?.latitude ?? plan.home.latitude, longitude: last?.longitude ?? plan.home.longitude };

  const walk = new SimulatedWalk({ ...recorded, origin });
  const fixes = track({
    ...plan,
    from,
    to: walk.end,
    interval: FIX_INTERVAL,
    placeAt: (time) => walk.positionAt(time),
  });
  return [
    ...before,
    ...Array.from(fixes, (fix) => ({ ...fix, mainVoltage: last?.mainVoltage, backupVoltage: last?.backupVoltage })),
    ...usual.filter(({ acquisitionTime = '' }) => acquisitionTime > iso(walk.end)),
  ];
}
