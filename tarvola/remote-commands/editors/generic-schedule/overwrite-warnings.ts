/*
 * Builds the text shown before a schedule is overwritten, as one HTML string whose lines are
 * joined with line breaks.
 */
import { type RuleScheduleType, scheduleTypeLabel } from '../../model/schedule-types';

/**
 * These types take a label of their own; the others fall back to scheduleTypeLabel. DUVRIN_GPS,
 * for example, reads "GPS Schedule changes affect ...".
 */
const ownLabels: Partial<Record<RuleScheduleType, string>> = { DUVRIN_GPS: 'GPS', VIRTUAL_FENCE: 'VirtualFence' };

/** Three lines of HTML. A beacon costs no airtime. */
export function buildScheduleOverwriteWarnings(type: RuleScheduleType): string {
  const label = ownLabels[type] ?? scheduleTypeLabel(type);
  return [
    type === 'VHF'
      ? '• <b>Battery:</b> Beacon Schedule changes affect battery life estimates.'
      : `• <b>Battery & Cost:</b> ${label} Schedule changes affect battery life estimates and airtime costs.`,
    "• <b>Time Zone:</b> Schedules depend on the collar's UTC correction setting. Contact support if you are unsure.",
    `• <b>Overwrite:</b> This will <b>completely replace</b> your current ${label} schedule (changes are not additive).`,
  ].join('<br>');
}
