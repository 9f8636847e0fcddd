/**
 * Tells from a file's name alone what it holds, which collar download it dates from and how it is
 * to be read. One table of patterns settles the kind and data type of record files, and names that
 * it does not know are then tried as motion files by their extension.
 */
export type FileDataType = 'POS' | 'ACT' | 'MOR' | 'LOGS' | 'PRX' | 'SEP' | 'ACC' | 'MAG' | 'UNKNOWN';

/** The files that hold records, by the letter-for-letter form of their names. */
const recordFileKinds = [
  { kind: 'kpf', pattern: /\.kpf$/, dataType: 'POS' },
  { kind: 'adf3', pattern: /\.adf3$/, dataType: 'ACT' },
  { kind: 'mor', pattern: /^MOR_.*\.txt$/, dataType: 'MOR' },
  { kind: 'csq', pattern: /^CSQ_.*\.txt$/, dataType: 'LOGS' },
  { kind: 'debug', pattern: /^DEBUG_.*\.txt$/, dataType: 'LOGS' },
  { kind: 'prx', pattern: /^PRX_.*\.txt$/, dataType: 'PRX' },
  { kind: 'sep', pattern: /^SEP_.*\.txt$/, dataType: 'SEP' },
] as const;

export type RecordFileKind = (typeof recordFileKinds)[number]['kind'];

const entryOf = (name: string) => recordFileKinds.find(({ pattern }) => pattern.test(name));

export const recordFileKind = (name: string): RecordFileKind | undefined => entryOf(name)?.kind;

export const isMotionFile = (name: string): boolean => /\.bin(v2)?$/.test(name);

/**
 * Whatever does not start with "MAG_" comes out as ACC, even a name that is no motion file.
 */
export const motionTypeOf = (name: string) => (name.startsWith('MAG_') ? 'MAG' : 'ACC');

export function isSupportedDataFile(name: string): boolean {
  return entryOf(name) !== undefined || (isMotionFile(name) && /^(ACC|MAG)_/.test(name));
}

export function resolveFileDataType(name: string): FileDataType {
  return entryOf(name)?.dataType ?? (isMotionFile(name) ? motionTypeOf(name) : 'UNKNOWN');
}

/** The "_YYYYMMDDhhmmss" in a name, taken as UTC. */
export function extractFileTimestampMs(name: string): number | undefined {
  // The lookahead refuses a longer run of digits, which would not be a stamp.
  const fields = /_(\d{4})(\d\d)(\d\d)(\d\d)(\d\d)(\d\d)(?!\d)/.exec(name)?.slice(1).map(Number);
  if (!fields) return undefined;
  const [year, month, day, hour, minute, second] = fields;
  // Date.UTC counts months from 0, and rolls a day or month that is too large over into the next.
  return year >= 2000 && year <= 2100 ? Date.UTC(year, month - 1, day, hour, minute, second) : undefined;
}
