/*
 * Finds out whether the GPS rules would make a collar of one model transmit more than one fix on
 * the same day. The error is a computed signal, so it follows the rules, the transmission counts
 * and the device. Behind it, a generator walks each rule's transmitted fixes lazily, and the
 * search stops at the first day that is hit twice.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { RemoteCommandsService } from '../command/remote-commands.service';
import { CalendarCalculationService } from '../model/calendar-calculation.service';
import { type DeviceConstraintContext, isDeviceOrbethCedarGlobalstar } from '../model/device-constraint-context';
import { periodStarts, stepsInRange } from '../model/periods';
import { type DraftRule, ruleEntries } from '../model/rule-map';
import { DAY_MS, ruleDay, ruleDays, type TimeRange } from '../model/schedule-frame';
import { GpsScheduleService } from './services/per-type-schedule.services';

/**
 * 18,250 days, without leap days. A clash later than that, counted from the earliest start, is not
 * reported.
 */
const examinedDays = 50 * 365;

/** The schedule limits that belong to a device model rather than to a schedule type. */
@Injectable({ providedIn: 'root' })
export class ScheduleConstraintErrorsService {
  private readonly gps = inject(GpsScheduleService);
  private readonly calendar = inject(CalendarCalculationService);
  private readonly remoteCommands = inject(RemoteCommandsService);

  /** The connected device; without one the collars of the remote command are checked. */
  readonly setDeviceContext = signal<DeviceConstraintContext | null | undefined>(undefined);
  readonly isDeviceOrbethCedarGlobalstar = isDeviceOrbethCedarGlobalstar;

  readonly orbethCedarGlobalstarError = computed(() => {
    const context = this.setDeviceContext();
    // A given context decides alone; null and undefined both fall back to the remote command's
    // collars.
    const applies = context ? isDeviceOrbethCedarGlobalstar(context) : this.remoteCommands.isOrbethCedarGlobalstar();
    return applies && this.transmitsTwiceOnOneDay()
      ? 'Orbeth Cedar Globalstar only allows 1 transmitted fix per day'
      : undefined;
  });

  /** Each transmission takes up a day or ends the search, so there are never more steps than examined days. */
  private transmitsTwiceOnOneDay(): boolean {
    const rules = ruleEntries(this.gps.rules()).filter(([, rule]) => ruleDay(rule.startTime) <= ruleDay(rule.endTime));
    // Rules without a repeat interval do not move the start. If no rule has one, the minimum of
    // nothing is Infinity.
    const start = Math.min(...rules.filter(([, rule]) => rule.periodLength).map(([, rule]) => ruleDays(rule).start));
    const horizon = start + examinedDays * DAY_MS - 1;

    // Shared by the rules, so two of them with one fix each still clash on a common day.
    const takenDays = new Set<number>();
    for (const [index, rule] of rules) {
      const range = { start, end: Math.min(horizon, ruleDays(rule).end) };
      // A rule without a count of its own transmits each recorded fix.
      for (const instant of this.transmissions(rule, range, this.gps.fixPerTransmission()[index] ?? 1)) {
        const day = Math.floor(instant / DAY_MS);
        if (takenDays.has(day)) return true;
        takenDays.add(day);
      }
    }
    return false;
  }

  /** Steps from one transmitted fix to the next, past the skipped and the stored ones. */
  private *transmissions(rule: DraftRule, range: TimeRange, fixPerTransmission: number): Generator<number> {
    // Zero stands for no transmission at all.
    if (fixPerTransmission === 0) return;
    const periods = this.calendar.getMs(rule, range, this.gps.config);
    for (const sequence of rule.sequences ?? []) {
      const { offsetMs, durationMs, fixIntervalMs } = this.calendar.getIntervalMs(sequence, this.gps.config);
      const recordedEveryMs = fixIntervalMs * ((rule.skipCount ?? 0) + 1);
      // The first transmission waits until its fixes are collected. With a fix every 12 hours, no
      // skips and 2 fixes per transmission, it comes after 12 hours and then every 24, so once a
      // day.
      const firstAfterMs = recordedEveryMs * (fixPerTransmission - 1);
      const stepMs = recordedEveryMs * fixPerTransmission;
      // A step of zero would stay on one instant, and a window that closes before the first
      // transmission yields nothing.
      if (stepMs <= 0 || firstAfterMs >= durationMs) continue;

      for (const periodStart of periodStarts(periods)) {
        const start = periodStart + offsetMs + firstAfterMs;
        // The window is shortened by what `start` has moved on; with the full duration, steps
        // after its end would count.
        const { first, count } = stepsInRange(start, durationMs - firstAfterMs, stepMs, range);
        for (let step = first; step < first + count; step++) yield start + step * stepMs;
      }
    }
  }
}
