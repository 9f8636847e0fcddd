import { dateParsers } from './date-parsers';
import { labelParsers } from './label-parsers';
import { numberParsers } from './number-parsers';

/**
 * Factories of the parsers that read one CSV cell, of our own exports or of those of Tessary X.
 * A parser throws an error whose message begins "parsing error for " and is meant for the user.
 */
export const CsvColumnParsers = { ...numberParsers, ...dateParsers, ...labelParsers } as const;
