import { recordTexts } from '#web/shared/format/record-texts';

const LONGEST_LINE = 50;

/** A value as a cell shows it, cut line by line so that no part of a beacon pattern is lost. The tooltip holds all. */
export function shortened(value: string): { text: string; tooltip: string } {
  const text = value
    .split('\n')
    .map((line) => recordTexts.trimString(line, LONGEST_LINE))
    .join('\n');
  return { text, tooltip: text === value ? '' : value };
}
