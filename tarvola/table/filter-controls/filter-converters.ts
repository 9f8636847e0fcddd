/*
 * Turns the text of a filter field into the value to filter by, with undefined in place of an
 * empty result.
 */
import { DateFormatService } from '#web/shared/dates/date-format.service';

export const searchFieldSeparators = /\s?(?:und|and)\s?|[,;]\s?|\s/i;

export function stringToStringFilterConverter(text: string): string | undefined {
  return text.trim() || undefined;
}

export function stringToStringArrayFilterConverter(text: string): string[] | undefined {
  // Neighbouring separators leave empty pieces: "a,,b" splits into "a", "" and "b", and only the
  // two letters stay.
  const pieces = text.split(searchFieldSeparators).filter((piece) => piece !== '');
  return pieces.length > 0 ? pieces : undefined;
}

/** Skips what is not a number. */
export function stringToNumberArrayFilterConverter(text: string): number[] | undefined {
  // "3; x, 7" gives 3 and 7, as "x" becomes NaN and is dropped.
  const numbers = stringToStringArrayFilterConverter(text)?.map(Number).filter(Number.isFinite);
  return numbers?.length ? numbers : undefined;
}

/** Midnight UTC of a day written as "YYYY-MM-DD". */
export function stringToDateConverter(text: string): Date | undefined {
  return new DateFormatService().parseDate(text);
}
