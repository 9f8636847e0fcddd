/** Any letter but those of "and" and "und" shows that the text is more than a list of numbers. */
const otherLetters = /[bce-mo-tv-zß]/i;

/** Turns a pasted list of numbers, such as "12 and 13;14", into search terms. */
export function convertNumberList(typed: string): string {
  const text = typed.trim();
  return /\d/.test(text) && !otherLetters.test(text) ? text.replace(/(?:[au]nd|[;,\s])+/gi, ',') : text;
}
