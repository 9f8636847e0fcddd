import { recordTexts } from '#web/shared/format/record-texts';

const LONGEST_VALUE = 50;

/** A value as a cell shows it. The tooltip holds all of it when it is cut. */
export function shortened(value: string): { text: string; tooltip: string } {
  return { text: recordTexts.trimString(value, LONGEST_VALUE), tooltip: value.length > LONGEST_VALUE ? value : '' };
}
