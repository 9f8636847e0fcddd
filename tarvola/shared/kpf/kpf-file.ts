import { decodeKpfRecord, kpfHeader as header, kpfSignature as signature } from '#common/kpf/kpf-record';
import type { PositionDto } from '#common/records/events/position';

export interface KpfOptions {
  /** Named in messages, and searched for the collar id when the header has none. */
  fileName?: string;
  deviceIdFallback?: number;
  /** The import stamp of every record; now, when absent. */
  scts?: string;
}

const recordSizes: Partial<Record<number, number>> = { 1: 33, 2: 85 };

export function kpfCollarIdFromFileName(fileName: string | null | undefined): number | undefined {
  const digits = fileName?.match(/collar[_\s-]?(\d+)/i)?.[1];
  return digits === undefined ? undefined : Number(digits);
}

/** The positions in a collar's KPF file, at least one. Throws an error that is meant for the user. */
export function readKpfFile(file: Uint8Array | ArrayBuffer, options: KpfOptions = {}): PositionDto[] {
  const bytes = ArrayBuffer.isView(file) ? file : new Uint8Array(file);
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const name = options.fileName || 'KPF file';
  const invalid = (reason: string) => new Error(`Invalid KPF file (${name}): ${reason}.`);

  if (bytes.length < header.size) throw invalid('file header is incomplete');
  if (view.getUint32(header.signature, true) !== signature) throw invalid('unrecognized header signature');
  const collarId =
    view.getUint32(header.collarId, true) || kpfCollarIdFromFileName(options.fileName) || options.deviceIdFallback;
  if (!collarId) throw new Error(`Could not determine Collar ID from ${name}.`);
  const recordSize = recordSizes[bytes[header.dataType]];
  if (!recordSize) throw invalid(`unsupported data type (${bytes[header.dataType]})`);

  const count = Math.floor((bytes.length - header.size) / recordSize);
  if (count === 0) throw new Error(`No position records found in ${name}.`);
  const scts = options.scts ?? new Date(new Date().setUTCMilliseconds(0)).toISOString();
  return Array.from({ length: count }, (_, index) =>
    decodeKpfRecord(bytes, header.size + index * recordSize, collarId, scts),
  );
}
