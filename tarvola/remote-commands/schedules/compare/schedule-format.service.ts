/*
 * Formats single schedule values and assembles them into labelled rows with one text per device. A
 * row is marked as differing by comparing its finished texts, so the precision of a format decides
 * what counts as a difference. Missing records and null values share one placeholder, which takes
 * part in that comparison like any other text. The rule, sequence and camera builders differ only
 * in their labels and formats and share one helper.
 */
import { Injectable } from '@angular/core';
import type { Maybe } from '#common/maybe';
import type { CameraScheduleRuleMainTrigger, CameraScheduleRuleType } from '#common/records/enumerations/schedule';
import type { CameraScheduleRuleDto, ScheduleRuleDto, ScheduleSequenceDto } from '#common/records/schedules/schedule';
import { minutesText, unitsText } from '../../model/duration-text';
import { byPosition, type DiffRow, MISSING_VALUE, type SequenceGroup } from './schedule-groups';

/** Turns schedule values into short texts, and the devices' records at one position into compared rows. */
@Injectable({ providedIn: 'root' })
export class ScheduleFormatService {
  formatDate(text: Maybe<string>): string {
    // Cuts the text without converting time zones: "2000-01-01T00:00:00Z" gives "2000-01-01". An
    // empty text counts as missing.
    return text?.slice(0, 10) || MISSING_VALUE;
  }

  formatDurationSeconds(seconds: Maybe<number>): string {
    // Only null and undefined are missing; 0 is formatted as a duration. 5400 seconds are passed
    // on as 90 minutes.
    return seconds == null ? MISSING_VALUE : minutesText(seconds / 60);
  }

  formatDurationMinutes(minutes: Maybe<number>): string {
    return minutes == null ? MISSING_VALUE : minutesText(minutes);
  }

  formatDurationHms(seconds: Maybe<number>): string {
    if (seconds == null) return MISSING_VALUE;
    // 3725 seconds give 1 hour, 62 % 60 = 2 minutes and 5 seconds.
    return unitsText({ h: Math.floor(seconds / 3600), m: Math.floor(seconds / 60) % 60, s: seconds % 60 });
  }

  formatValue(value: Maybe<string | number | boolean>): string {
    if (typeof value === 'boolean') return value ? 'Yes' : 'No';
    // Zero stays "0" and an empty string stays empty, because only null and undefined are
    // replaced.
    return String(value ?? MISSING_VALUE);
  }

  /**
   * The trigger decides the unit: 5 is "5 fix(es)" for GPS but five minutes for TIMER. A missing
   * value gives the placeholder whatever the trigger.
   */
  formatMainTriggerValue(value: Maybe<number>, trigger: Maybe<CameraScheduleRuleMainTrigger>): string {
    if (value != null && trigger === 'GPS') return `${value} fix(es)`;
    const isMinutes = trigger === 'TIMER' || trigger === 'PROXIMITY_PRELIMANARY';
    return isMinutes ? this.formatDurationMinutes(value) : this.formatValue(value);
  }

  /**
   * A size of 10 is "10 photo(s)" for a picture rule and "10s" for a video rule. Without a known
   * type the bare number is shown.
   */
  formatSize(size: Maybe<number>, ruleType: Maybe<CameraScheduleRuleType>): string {
    if (size != null && ruleType === 'PICTURE') return `${size} photo(s)`;
    return ruleType === 'VIDEO' ? this.formatDurationHms(size) : this.formatValue(size);
  }

  makeDiffRow(label: string, values: string[]): DiffRow {
    // A value against a placeholder is a difference, while a row with a single device never has
    // one.
    return { label, values, hasDiff: new Set(values).size > 1 };
  }

  buildRuleFields(rules: Maybe<ScheduleRuleDto>[]): DiffRow[] {
    return this.rows<ScheduleRuleDto>(rules, {
      'Start Date': (rule) => this.formatDate(rule.startTime),
      'End Date': (rule) => this.formatDate(rule.endTime),
      'Period Length': (rule) => this.formatDurationMinutes(rule.periodLength),
      'Skip Count': (rule) => this.formatValue(rule.skipCount),
    });
  }

  buildSequenceGroups(rules: Maybe<ScheduleRuleDto>[], isCommunication: boolean): SequenceGroup[] {
    const rateLabel = isCommunication ? 'Communication Interval' : 'Fix Rate';
    // A device without the rule passes undefined on, which keeps its place among the columns.
    return byPosition(rules.map((rule) => rule?.sequences)).map((sequences, position) => ({
      label: `Sequence ${position + 1}`,
      fields: this.rows<ScheduleSequenceDto>(sequences, {
        // The rate is stored in seconds, whereas duration and offset are in minutes.
        [rateLabel]: (sequence) => this.formatDurationSeconds(sequence.fixRate),
        Duration: (sequence) => this.formatDurationMinutes(sequence.duration),
        Offset: (sequence) => this.formatDurationMinutes(sequence.offset),
      }),
    }));
  }

  buildCameraRuleFields(rules: Maybe<CameraScheduleRuleDto>[]): DiffRow[] {
    return this.rows<CameraScheduleRuleDto>(rules, {
      Type: (rule) => this.formatValue(rule.cameraScheduleRuleType),
      'Main Trigger': (rule) => this.formatValue(rule.cameraScheduleRuleMainTrigger),
      'Trigger Value': (rule) => this.formatMainTriggerValue(rule.mainTriggerValue, rule.cameraScheduleRuleMainTrigger),
      'Start Date': (rule) => this.formatDate(rule.startTime),
      'End Date': (rule) => this.formatDate(rule.endTime),
      'Cycle Time': (rule) => this.formatDurationSeconds(rule.cycleTime),
      'On Time': (rule) => this.formatDurationSeconds(rule.onTime),
      Size: (rule) => this.formatSize(rule.size, rule.cameraScheduleRuleType),
      'Picture Interval': (rule) => this.formatValue(rule.pictureInterval),
      'Inside VF Only': (rule) => this.formatValue(rule.ruleOnlyValidInsideVirtualFence),
      'Outside VF Only': (rule) => this.formatValue(rule.ruleOnlyValidOutsideVirtualFence),
    });
  }

  /**
   * Rows follow the order in which the labels are written, since Object.entries keeps it for such
   * keys. The formatters run only on records that exist, so they need no check for a missing one.
   */
  private rows<Entry>(entries: Maybe<Entry>[], fields: Record<string, (entry: Entry) => string>): DiffRow[] {
    return Object.entries(fields).map(([label, textOf]) =>
      this.makeDiffRow(
        label,
        entries.map((entry) => (entry ? textOf(entry) : MISSING_VALUE)),
      ),
    );
  }
}
