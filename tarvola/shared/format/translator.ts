import { dateTexts } from './date-texts';
import { enumLabels } from './enum-labels';
import { lifeStatus } from './life-status';
import { numberTexts } from './number-texts';
import { recordTexts } from './record-texts';
import { statusColors } from './status-colors';

/**
 * Turns enumeration values, dates, numbers and a few records into display text. No member uses `this`, so each can
 * be a table column's translator. The CSV import reads dates, numbers and flags back: change one only with its parser.
 */
export const Translator = {
  ...enumLabels,
  ...numberTexts,
  ...dateTexts,
  ...recordTexts,
  ...statusColors,
  ...lifeStatus,
} as const;
