/*
 * Builds and parses the names of motion files, which carry the data type, the collar, the read
 * time in UTC and whether the file is an export. parseName throws a text for the first rule a name
 * breaks, and the checks for valid and partial names rest on it.
 */
import { ErrorEnum } from '#common/error.enum';
import type { MotionBinDto } from '#common/records/motion/motion-file';
import { CatchUtil } from '#desktop/support/catch.util';

export type ParsedName = Pick<MotionBinDto, 'dataType' | 'collarId' | 'readTime' | 'isV2'> & { exported: boolean };
type NameParts = Pick<ParsedName, 'dataType' | 'collarId'> & Partial<ParsedName>;

const COLLAR = 'Collar';
const DATE_DIGITS = 14;

function wrongName(reason: string, isShort: boolean): string {
  return `${ErrorEnum.WRONG_FILENAME}: ${reason} e.g. ACC_Collar12345${isShort ? '' : '_20240101235959'}.binv2`;
}

function parseDateString(text: string): number {
  // Open at the end, so the x of an exported file may follow the 14 digits.
  const fields = /^(\d{4})(\d\d)(\d\d)(\d\d)(\d\d)(\d\d)/.exec(text);
  if (!fields) throw wrongName('invalid date', false);
  const [year, month, ...rest] = fields.slice(1).map(Number);
  // Date.UTC counts months from 0.
  return Date.UTC(year, month - 1, ...rest);
}

/** The name of a file that was read at `readTime`; 0 or nothing stands for now. */
export function getName({ dataType, collarId, isV2, readTime }: NameParts, isExported = false): string {
  // 2024-01-01T23:59:59.000Z becomes 20240101235959, as the cut drops the milliseconds.
  const digits = new Date(readTime || Date.now()).toISOString().replace(/\D/g, '').slice(0, DATE_DIGITS);
  // A missing isV2 gives binv2; only an explicit false gives bin.
  return `${dataType}_${COLLAR}${collarId}_${digits}${isExported ? 'x' : ''}.${isV2 === false ? 'bin' : 'binv2'}`;
}

export function parseName(name: string): ParsedName {
  const wrongStart = wrongName('needs to start with ACC or MAG', true);
  if (!/^(ACC|MAG)/.test(name)) throw wrongStart;
  const [dataType, ...pieces] = name.split('_');
  if (pieces.length !== 1 && pieces.length !== 2) throw wrongName('needs to be separated by underscore', false);
  // The first test lets ACCX through, so the whole piece is compared once the name is split.
  if (dataType !== 'ACC' && dataType !== 'MAG') throw wrongStart;

  const isShort = pieces.length === 1;
  const [stem, ...endings] = pieces[pieces.length - 1].split('.');
  const exported = !isShort && stem.length === DATE_DIGITS + 1 && stem.endsWith('x');
  if (!isShort && !exported && stem.length !== DATE_DIGITS) throw wrongName('invalid date length', false);
  // 0 marks a name without a date.
  const readTime = isShort ? 0 : parseDateString(stem);

  // All that follows the first point counts: a scan must not trim or pad "….bin.zst" or "….bin.bak".
  const ending = endings.join('.');
  if (ending !== 'bin' && ending !== 'binv2') throw wrongName('needs to end with bin or binv2', isShort);
  const collar = isShort ? stem : pieces[0];
  if (!collar.startsWith(COLLAR) || collar === COLLAR) throw wrongName('needs Collar Id', isShort);
  const id = collar.slice(COLLAR.length);
  // Number alone would accept 1e3 as 1000.
  if (!/^\d+$/.test(id)) throw wrongName('invalid Collar Id', isShort);
  return { dataType, collarId: Number(id), readTime, isV2: ending === 'binv2', exported };
}

export function isValidFilename(name: string): boolean {
  return CatchUtil.try(() => parseName(name)) === undefined;
}

const PARTIAL = '.part';

/** The name under which a file arrives in the motion folder. Scans pass it over until it gets its real one. */
export function partialName(name: string): string {
  return `${name}${PARTIAL}`;
}

export function isPartialName(name: string): boolean {
  // The full name with .part is invalid, because parseName then sees the ending bin.part.
  return name.endsWith(PARTIAL) && isValidFilename(name.slice(0, -PARTIAL.length));
}
