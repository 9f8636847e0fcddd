/*
 * Reads a record file from disk and turns it into events: the kind picks a parser from one table,
 * and that parser gets the whole content as bytes.
 */
import { readFileSync } from 'node:fs';
import type { AnyEventDto } from '#common/records/events/any-event';
import { parseAdf3, parseKpf } from './binary-files';
import type { RecordFileKind } from './file-names';
import { parseCsq, parseDebugLog, parseMor, parsePrx, parseSep } from './text-exports';

type Parser<Record> = (bytes: Uint8Array, fallbackId?: number) => Record[];

/**
 * The type keeps the table complete: a kind added to RecordFileKind does not compile until it has
 * a parser here.
 */
const parsers: Record<RecordFileKind, Parser<AnyEventDto>> = {
  kpf: parseKpf,
  adf3: parseAdf3,
  mor: parseMor,
  csq: parseCsq,
  debug: parseDebugLog,
  prx: parsePrx,
  sep: parseSep,
};

/** Makes a parser read from a path. Only the reading can fail. */
export const fromFile =
  <Record>(parse: Parser<Record>) =>
  (path: string, fallbackId?: number): Record[] =>
    parse(readFileSync(path), fallbackId);

export const readRecordFile = (kind: RecordFileKind, path: string, fallbackId?: number): AnyEventDto[] =>
  fromFile(parsers[kind])(path, fallbackId);
