/** Turns one cell into a field's value; nothing leaves the field unset. */
export type CellParser<Value> = (text: string) => Value;

export function parsingError(message: string): Error {
  return new Error(`parsing error for ${message}`);
}

/** `Number` alone would read an empty cell as 0, as if that had been measured. */
function valueOf(text: string, column: string): number {
  if (!text.trim()) throw parsingError(`${column}: must not be empty`);
  return Number(text);
}

function integer(column: string, expected = 'a integer'): CellParser<number> {
  return (text) => {
    const value = valueOf(text, column);
    if (!Number.isInteger(value)) throw parsingError(`${column}: ${text} needs to be ${expected}`);
    return value;
  };
}

/** Takes a decimal comma as well as a point. */
function number(column: string): CellParser<number> {
  return (cell) => {
    const text = cell.replace(',', '.');
    const value = valueOf(text, column);
    if (!Number.isFinite(value)) throw parsingError(`${column}: ${text} needs to be a number`);
    return value;
  };
}

function optional<Value>(parse: CellParser<Value>, absent = ['']): CellParser<Value | undefined> {
  return (text) => (absent.includes(text.trim()) ? undefined : parse(text));
}

function fourByteHex(text: string): number {
  const parts = text.split('.');
  if (text.length !== 11 || parts.length !== 4) throw parsingError('LogValue. Required format: XX.XX.XX.XX');
  const digits = parts.join('');
  if (!/^[\da-f]+$/i.test(digits)) throw parsingError('LogValue. Not a Number');
  return Number.parseInt(digits, 16);
}

/** Tessary X writes the value of a collar log in either form. */
function tessaryXLogValue(text: string): number {
  if (text.includes('.')) return fourByteHex(text);
  const value = /^\d+$/.test(text) ? Number(text) : Infinity;
  if (value > 0xffff_ffff) throw parsingError(`LogValue: ${text} needs to be XX.XX.XX.XX or a whole number`);
  return value;
}

export const numberParsers = {
  integer: (column: string) => integer(column),
  optionalInteger: (column: string) => optional(integer(column)),
  number,
  optionalNumber: (column: string) => optional(number(column)),
  satChannel: () => optional(integer('satChannel', "a integer, N/A, ''"), ['', 'N/A']),
  fourByteHex: (): CellParser<number> => fourByteHex,
  tessaryXLogValue: () => optional(tessaryXLogValue),
};
