/*
 * Adds up captures, video seconds and photos over all camera rules, and words the totals as a
 * tooltip. The unit and the kind of trigger together select the counting function.
 */
import {
  numberOfSchedulesInDay,
  numberOfSchedulesInMonth,
  numberOfTimespansInDay,
  numberOfTimespansInMonth,
} from '../../model/camera-calculation';
import { isNonTimerTrigger } from '../../model/camera-rule';
import { secondsText } from '../../model/duration-text';
import type { DraftCameraRule } from '../../model/rule-map';
import type { PeriodSummary } from '../frame/period-summary';

/**
 * All four take a rule and a date, so that one call can serve every combination.
 */
const counters = {
  day: { timer: numberOfSchedulesInDay, other: numberOfTimespansInDay },
  month: { timer: numberOfSchedulesInMonth, other: numberOfTimespansInMonth },
};

/** What the rules record in a UTC day or month. A trigger other than the timer counts once for each active day. */
export function captureStatistics(
  rules: readonly DraftCameraRule[],
  date: number,
  unit: 'day' | 'month',
): PeriodSummary {
  let count = 0;
  let videoLength = 0;
  let photoCount = 0;
  for (const rule of rules) {
    const captures = counters[unit][isNonTimerTrigger(rule) ? 'other' : 'timer'](rule, date);
    count += captures;
    // A rule without a size still adds to the count, but no length or photos. Ten video captures
    // of 15 seconds add 150 seconds.
    if (rule.cameraScheduleRuleType === 'VIDEO') videoLength += captures * (rule.size ?? 0);
    else photoCount += captures * (rule.size ?? 0);
  }
  const videos = videoLength ? ` (Videos: ${secondsText(videoLength)})` : '';
  const photos = photoCount ? ` (Photos: ${photoCount})` : '';
  return { count, tooltip: count === 0 ? 'No fixes' : `${count} fixes${videos}${photos}` };
}
