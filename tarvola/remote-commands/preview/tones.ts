import type { FixMarks } from '../model/fix-marks';

/** What a colour of the previews stands for. */
export type Tone = 'active' | 'inactive' | 'beacon' | 'fix' | 'skip' | 'transmission' | 'maximum' | 'minimum';

/** One fix or capture in a preview. */
export interface Mark {
  /** From the start of the period or day. */
  minutes: number;
  tone: Tone;
  tooltip: string;
}

export function toneColor(tone: Tone): string {
  return `var(--color-schedule-${tone})`;
}

export function toneOfFix({ isSkipped, isTransmitted }: FixMarks): Tone {
  if (isSkipped) return 'skip';
  return isTransmitted ? 'transmission' : 'fix';
}

/** When there are more marks than can be told apart, keeps the first of each tone in each of so many slots. */
export function visibleMarks(marks: readonly Mark[], lengthMinutes: number, slots: number): readonly Mark[] {
  if (marks.length <= slots) return marks;
  const bySlot = Map.groupBy(marks, ({ minutes, tone }) => `${Math.floor((minutes * slots) / lengthMinutes)} ${tone}`);
  return Array.from(bySlot.values(), ([first]) => first);
}
